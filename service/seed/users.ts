/** A sample account. Its profile photo is named after the username. */
export interface SampleUser {
  /**
   * The key that `creator` in the sample spaces refers to. Changing it here alone leaves those
   * spaces pointing at no account, and it also changes which profile photo belongs to the user.
   */
  username: string;
  /**
   * Display text only; the spaces never refer to it.
   */
  name: string;
  /**
   * Free text instead of a checked place name: the last account has "Everywhere". Several accounts
   * may share a city, as three do with Bergen.
   */
  city: string;
  bio: string;
}

/**
 * Takes four strings in the order username, name, city, bio. The compiler can't tell them apart,
 * so a swapped pair goes unnoticed.
 */
const user = (username: string, name: string, city: string, bio: string): SampleUser => ({
  username,
  name,
  city,
  bio,
});

/**
 * Has to cover every creator used in `publicSpaces`, `remixes` and `walks`. The reverse isn't
 * required: the last account owns no space in those lists. Remove an account only together with
 * its spaces.
 */
export const sampleUsers: SampleUser[] = [
  user(
    'courtyard_notes',
    'Courtyard Notes',
    'Seville',
    'Small yards, good shade and the sound of water. A new one every other week, always with the gate left open for you.',
  ),
  user(
    'the_workshop',
    'The Workshop',
    'Bristol',
    'We build wooden boats and keep the door open. Mind the shavings.',
  ),
  user('harbour_walks', 'Harbour Walks', 'Porto', 'Quays, ropes and evening light, one harbour at a time.'),
  user(
    'skylight_gallery',
    'Skylight Gallery',
    'Copenhagen',
    'Two rooms, daylight from above and something new on the walls each season.',
  ),
  user('moss_and_stone', 'Moss and Stone', 'Kyoto', 'Gardens are slow. So are we.'),
  user('the_reading_room', 'The Reading Room', 'Edinburgh', 'Open late. Bring a book or borrow one of ours.'),
  user('lemon_and_tile', 'Lemon and Tile', 'Valencia', 'Tiles, glazes and the trees that go with them.'),
  user('clinker_built', 'Clinker Built', 'Bergen', 'Planks that lap, boats that last.'),
  user('tea_house_days', 'Tea House Days', 'Uji', 'Paper screens, warm cups, quiet afternoons.'),
  user('north_light', 'North Light', 'Bergen', 'Studios and the windows that make them.'),
  user('paper_and_ink', 'Paper and Ink', 'Edinburgh', 'Letters, bindings, margins.'),
  user('quay_kitchen', 'Quay Kitchen', 'Porto', 'What the boats bring in, we put on the table.'),
  user('doors_of_the_south', 'Doors of the South', 'Seville', 'Blue ones, mostly.'),
  user('lantern_makers', 'Lantern Makers', 'Kyoto', 'Stone, paper, brass. Anything that holds a light.'),
  user('clay_on_the_wheel', 'Clay on the Wheel', 'Copenhagen', 'Pots for plants and for people.'),
  user('lighthouse_log', 'Lighthouse Log', 'Brest', 'Notes from the end of the mole.'),
  user('climbing_roses', 'Climbing Roses', 'Valencia', 'We grow up walls.'),
  user('rope_and_knot', 'Rope and Knot', 'Brest', 'Every knot here can be untied again.'),
  user('window_seat', 'Window Seat', 'Edinburgh', 'Good places to sit and look out.'),
  user('small_museums', 'Small Museums', 'Copenhagen', 'The ones you can see in an hour.'),
  user('morning_market', 'Morning Market', 'Valencia', 'Up before the awnings.'),
  user('bamboo_fence', 'Bamboo Fence', 'Uji', 'Cut in winter, tied in spring.'),
  user('brick_by_brick', 'Brick by Brick', 'Bristol', 'Old walls, looked at closely.'),
  user('the_slow_walk', 'The Slow Walk', 'Bergen', 'No hurry. There is always one more corner.'),
  user('plenoro', 'Plenoro', 'Everywhere', 'Places worth stepping into, found by all of us.'),
];
