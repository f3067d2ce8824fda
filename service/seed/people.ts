/** Those who share the sample spaces: accounts of places and crafts. Their pictures are named after them. */
export interface Person {
  username: string;
  name: string;
  city: string;
  bio: string;
}

const person = (username: string, name: string, city: string, bio: string): Person => ({
  username,
  name,
  city,
  bio,
});

export const people: Person[] = [
  person(
    'courtyard_notes',
    'Courtyard Notes',
    'Seville',
    'Small yards, good shade and the sound of water. A new one every other week.',
  ),
  person(
    'the_workshop',
    'The Workshop',
    'Bristol',
    'We build wooden boats and keep the door open. Mind the shavings.',
  ),
  person('harbour_walks', 'Harbour Walks', 'Porto', 'Quays, ropes and evening light, one harbour at a time.'),
  person(
    'skylight_gallery',
    'Skylight Gallery',
    'Copenhagen',
    'Two rooms, daylight from above and something new on the walls each season.',
  ),
  person('moss_and_stone', 'Moss and Stone', 'Kyoto', 'Gardens are slow. So are we.'),
  person(
    'the_reading_room',
    'The Reading Room',
    'Edinburgh',
    'Open late. Bring a book or borrow one of ours.',
  ),
  person('lemon_and_tile', 'Lemon and Tile', 'Valencia', 'Tiles, glazes and the trees that go with them.'),
  person('clinker_built', 'Clinker Built', 'Bergen', 'Planks that lap, boats that last.'),
  person('tea_house_days', 'Tea House Days', 'Uji', 'Paper screens, warm cups, quiet afternoons.'),
  person('north_light', 'North Light', 'Bergen', 'Studios and the windows that make them.'),
  person('paper_and_ink', 'Paper and Ink', 'Edinburgh', 'Letters, bindings, margins.'),
  person('quay_kitchen', 'Quay Kitchen', 'Porto', 'What the boats bring in, we put on the table.'),
  person('doors_of_the_south', 'Doors of the South', 'Seville', 'Blue ones, mostly.'),
  person('lantern_makers', 'Lantern Makers', 'Kyoto', 'Stone, paper, brass. Anything that holds a light.'),
  person('clay_on_the_wheel', 'Clay on the Wheel', 'Copenhagen', 'Pots for plants and for people.'),
  person('lighthouse_log', 'Lighthouse Log', 'Brest', 'Notes from the end of the mole.'),
  person('climbing_roses', 'Climbing Roses', 'Valencia', 'We grow up walls.'),
  person('rope_and_knot', 'Rope and Knot', 'Brest', 'Every knot here can be untied again.'),
  person('window_seat', 'Window Seat', 'Edinburgh', 'Good places to sit and look out.'),
  person('small_museums', 'Small Museums', 'Copenhagen', 'The ones you can see in an hour.'),
  person('morning_market', 'Morning Market', 'Valencia', 'Up before the awnings.'),
  person('bamboo_fence', 'Bamboo Fence', 'Uji', 'Cut in winter, tied in spring.'),
  person('brick_by_brick', 'Brick by Brick', 'Bristol', 'Old walls, looked at closely.'),
  person('the_slow_walk', 'The Slow Walk', 'Bergen', 'No hurry. There is always one more corner.'),
  person('plenoro', 'Plenoro', 'Everywhere', 'Places worth stepping into, found by all of us.'),
];
