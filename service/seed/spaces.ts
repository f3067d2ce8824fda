/*
 * Holds the sample content as plain data, built once when the module loads. Every space is a flat
 * record of four strings made by one small helper, and the lists differ only in how they call it:
 * two spell out their entries, while the weekly series maps an object of trailers and titles onto
 * one creator and one caption. Comments are grouped by place instead of by space, with a shared
 * tail added to each group. Spaces refer to accounts by username and to places through the
 * trailer, so both strings act as keys into data kept elsewhere.
 */
import type { PlaceName } from './locations';

/** A published sample space. Its trailer determines its sample place. */
export interface SampleSpace {
  /**
   * A plain string, so the type checker doesn't catch a misspelt trailer. It is unique within
   * `publicSpaces` but not across the lists: `garden-path` occurs there, twice in `remixes` and
   * once in `walks`. The place can't be read off as the text before the first hyphen, because
   * `reading-room-desk` would give `reading`, while the key in `comments` is `reading_room`.
   */
  trailer: string;
  /**
   * Matches a `username` in `sampleUsers`, which holds an account for each creator named in this
   * module. Nothing checks the link at compile time, so renaming an account means changing it in
   * both places. One creator may have several spaces, as `moss_and_stone` does.
   */
  creator: string;
  /**
   * The title as people read it. It is free text and no key: `mostCommented` and `mostRemixed`
   * point at their spaces by trailer, so a title can be reworded without breaking them.
   */
  name: string;
  /**
   * Hashtags are part of the text and have no field of their own, so editing a caption also edits
   * its tags. Each entry in `publicSpaces` and `remixes` has at least one, while the caption
   * shared by `walks` has none.
   */
  caption: string;
}

/**
 * All four arguments are strings, so swapping two of them still compiles; the order is trailer,
 * creator, name, caption. `walks` uses it with two fixed values: the pair `'harbour-boats': 'Low
 * tide'` becomes a space by `the_slow_walk` named "Low tide" with the caption "From our weekly
 * walk." As an arrow function in a `const`, it has to stand above the lists, which call it while
 * the module loads.
 */
const space = (trailer: string, creator: string, name: string, caption: string): SampleSpace => ({
  trailer,
  creator,
  name,
  caption,
});

/** Newest first. */
export const publicSpaces: SampleSpace[] = [
  space(
    'harbour-evening',
    'harbour_walks',
    'Last light on the quay',
    'The lamps come on one by one. Walk to the end, the lighthouse is worth it. #harbour #goldenhour',
  ),
  space(
    'garden-path',
    'moss_and_stone',
    'Nine stones to the tea house',
    'Walk slowly. The path is short so that you take your time. #garden #moss',
  ),
  space(
    'reading-room-evening',
    'the_reading_room',
    'The good chair is free',
    'Fire is lit, lamp is on, nobody has taken the green chair yet. #books #readingroom',
  ),
  space(
    'workshop-boat',
    'the_workshop',
    'Number fourteen is nearly done',
    'Seven planks a side and a lot of tea. She goes into the water in spring. #woodwork #boats',
  ),
  space(
    'gallery-walk',
    'skylight_gallery',
    'New hanging in the long room',
    'We moved everything by an arm’s length and now the light does the rest. #gallery #daylight',
  ),
  space(
    'harbour-boats',
    'clinker_built',
    'Seen from the water',
    'The quay looks different from down here. Blue one is ours. #harbour #boats',
  ),
  space(
    'courtyard-vines',
    'climbing_roses',
    'It reached the roof this year',
    'Three summers from a pot the size of a bucket. #flowers #courtyard',
  ),
  space(
    'reading-room-shelves',
    'paper_and_ink',
    'Up the ladder',
    'The poems are at the top, where you have to want them. #books',
  ),
  space(
    'garden-pond',
    'tea_house_days',
    'At the height of the lilies',
    'Kneel down for this one. #garden #water',
  ),
  space(
    'gallery-stones',
    'clay_on_the_wheel',
    'Five stones, no glue',
    'They stood by themselves at the third try. Come and walk around them. #ceramics #gallery',
  ),
  space(
    'harbour-houses',
    'quay_kitchen',
    'Table for two, outside',
    'The awning is out and the lemons have just arrived. #harbour #streets',
  ),
  space(
    'courtyard-morning',
    'courtyard_notes',
    'Lemon Court before ten',
    'The sun stops just short of the blue door. Best hour of the day. #courtyard #morninglight',
  ),
  space(
    'workshop-light',
    'north_light',
    'Big windows, cold hands',
    'Worth it for an hour like this. #daylight #woodwork',
  ),
  space(
    'courtyard-fountain',
    'lemon_and_tile',
    'Eight sides and a bowl',
    'Every tile around the fountain was painted by hand. No two stars are quite the same. #tiles #water',
  ),
  space('garden-maple', 'bamboo_fence', 'One week of red', 'After that we sweep. #garden #autumn'),
  space(
    'reading-room-window',
    'window_seat',
    'A seat with a view',
    'Afternoon, second window from the door. #readingroom #daylight',
  ),
  space(
    'gallery-bricks',
    'small_museums',
    'The brick wall had to stay',
    'They wanted to plaster it. We are glad that nobody did. #gallery #oldwalls',
  ),
  space(
    'harbour-lighthouse',
    'lighthouse_log',
    'To the end of the mole',
    'Wind from the west, two boats in, kettle on. #harbour #lighthouse',
  ),
  space(
    'workshop-bench',
    'rope_and_knot',
    'A place for everything',
    'If a chisel is missing, it is in somebody’s pocket. #woodwork #tools',
  ),
  space(
    'courtyard-arches',
    'doors_of_the_south',
    'Out of the shade',
    'From the cool side of the arches into the sun. Look at that gate. #courtyard #doors',
  ),
  space(
    'garden-tea-house',
    'lantern_makers',
    'The view from the deck',
    'Take your shoes off and sit where the boards are warm. #garden #lanterns',
  ),
  space(
    'gallery-colours',
    'the_slow_walk',
    'Three pictures, one bench',
    'We sat here much longer than we had planned. #gallery #colour',
  ),
  space('workshop-stern', 'brick_by_brick', 'From the stern', 'Old bricks, new boat. #boats #oldwalls'),
  space(
    'reading-room-desk',
    'the_reading_room',
    'Letters are written here',
    'The globe is wrong about most borders. We like it anyway. #books #readingroom',
  ),
  space(
    'harbour-cafe',
    'morning_market',
    'Crates before breakfast',
    'Lemons to the left, fish to the right, coffee straight on. #market #harbour',
  ),
  space(
    'garden-lantern',
    'moss_and_stone',
    'The lantern by the water',
    'Lit at dusk, every day, by whoever passes first. #lanterns #garden',
  ),
];

/** The space with the most likes and comments. */
export const mostCommented = 'courtyard-morning';

/** The space whose remixes fill more than one page. */
export const mostRemixed = 'garden-lantern';

/**
 * Seven entries, each by a different creator and none by `moss_and_stone`, who made the
 * `garden-lantern` space in `publicSpaces`. The records don't say what they are a remix of, since
 * `SampleSpace` has no field for it; only the titles, captions and the `#remix` tag hint at it.
 * Trailers repeat here (`garden-pond` and `garden-path` occur twice), so a trailer alone doesn't
 * identify a remix.
 */
export const remixes: SampleSpace[] = [
  space('garden-pond', 'tea_house_days', 'The lantern from the far bank', 'Same light, twice. #remix #water'),
  space('garden-maple', 'bamboo_fence', 'Lantern under the maple', 'Our turn to light it. #remix #autumn'),
  space('garden-path', 'the_slow_walk', 'The long way to the lantern', 'No shortcuts. #remix #garden'),
  space('garden-tea-house', 'lantern_makers', 'Tea by the lantern', 'We brought the cups. #remix #lanterns'),
  space('garden-lantern', 'north_light', 'An hour earlier', 'Before it is needed. #remix #daylight'),
  space('garden-pond', 'clay_on_the_wheel', 'Stone and water', 'Mostly stone. #remix #garden'),
  space('garden-path', 'paper_and_ink', 'Notes along the path', 'One line for each stone. #remix'),
];

/**
 * Remarks that suit any place, so a new one shouldn't mention a door, a boat or anything else
 * found in just one of them. They are spread in at the end of each list in `comments`, after the
 * specific ones: the courtyard gets 12 + 10 = 22 and each other place 5 + 10 = 15. A line added
 * here therefore lengthens all six lists. The constant must stay above `comments`, which reads it
 * during loading.
 */
const GENERAL = [
  'I could stay here all afternoon.',
  'The light in this one!',
  'Walked around it twice and found something new both times.',
  'Saved for a grey day.',
  'Is this open to visitors?',
  'You can almost smell it.',
  'How long did the scan take you?',
  'This is the kind of corner one walks past too quickly.',
  'Sent this to three people already.',
  'Beautifully kept. Thank you for sharing it.',
];

/** Sample comments, by place. */
export const comments: Record<PlaceName, string[]> = {
  courtyard: [
    'That blue door is perfect.',
    'We have the same tiles at home, two of them cracked. Yours look better.',
    'Does the fountain run all summer?',
    'The shade under the arches looks ten degrees cooler.',
    'Lemons in pots this size? What do you feed them?',
    'Look up when you stand at the door, the beams are lovely.',
    'My grandmother had a yard like this. Same sound, I am sure.',
    'Ten o’clock is right. At noon there is no shadow left.',
    'Who looks after the bougainvillea? It needs a ladder by now.',
    'The bench on the left is the best seat.',
    'Step inside and turn around: the gate with the jasmine is my favourite part.',
    '🍋🍋🍋',
    ...GENERAL,
  ],
  gallery: [
    'The sails, I want the sails on my wall.',
    'Is the bench part of the show? It should be.',
    'Skylights beat spotlights every time.',
    'Went in for one picture and stayed for the floor.',
    'The teal room made me whisper.',
    ...GENERAL,
  ],
  workshop: [
    'Those planks are a work of art.',
    'What wood is the hull?',
    'The stove alone would keep me there.',
    'Number thirteen still floats, by the way!',
    'I can hear the plane.',
    ...GENERAL,
  ],
  garden: [
    'The moss needs nothing but patience, they say.',
    'Crouch at the water and look back at the house.',
    'I counted the stones. Nine, yes.',
    'What a red!',
    'It must be lovely in the rain.',
    ...GENERAL,
  ],
  reading_room: [
    'Green chair. Mine.',
    'What is the open book on the footstool?',
    'I have never wanted a ladder so much.',
    'Is the tea included?',
    'Do you lend, or only let people dream?',
    ...GENERAL,
  ],
  harbour: [
    'Best coffee is the one with the striped awning.',
    'The string of lights makes it.',
    'Did the nets get mended?',
    'I know that lighthouse!',
    'Come back on Friday, the big boat will be in.',
    ...GENERAL,
  ],
};

/** One account's weekly series, newest first. */
export const walks: SampleSpace[] = Object.entries({
  'harbour-lighthouse': 'Out along the mole',
  'garden-maple': 'Under the red leaves',
  'gallery-walk': 'A rainy afternoon',
  'courtyard-arches': 'A shortcut home',
  'workshop-bench': 'The door was open',
  'reading-room-window': 'A seat by the window',
  'harbour-boats': 'Low tide',
  'garden-lantern': 'The last corner',
  'gallery-bricks': 'Along the old wall',
  'courtyard-fountain': 'A rest in the shade',
  'harbour-cafe': 'Coffee halfway',
  'garden-path': 'Where it began',
}).map(([trailer, name]) => space(trailer, 'the_slow_walk', name, 'From our weekly walk.'));
