export const MAX_TOTAL_ITEMS = 100;
export const MODEL_PACK_PATH = 'gltf-placer/marvento';

export interface ModelTraits {
  title: string;
  /** Clip names. Only `idle` is played; an empty name plays nothing. */
  animations?: { idle?: string; init?: string; end?: string };
  scale?: number;
  /** The first copy of the model in a space costs 1 / `maxItems` of the budget. */
  maxItems: number;
  /** The surfaces that the AR preview aligns with. */
  behavior?: Array<'FLOOR_ALIGN' | 'WALL_ALIGN'>;
}

/** A model of the asset pack. The paths are relative to `MODEL_PACK_PATH`. */
export interface PackedModel extends ModelTraits {
  gltfPath: string;
  thumbnailPath: string;
}

interface Row extends Partial<ModelTraits> {
  title: string;
  /** Folder, model and thumbnail names, where they do not follow from the title. */
  files?: [folder: string, model: string, thumbnail: string];
}

function category(folder: string, shared: Partial<ModelTraits>, rows: Array<string | Row>): PackedModel[] {
  return rows.map((row) => {
    const { files, ...traits }: Row = typeof row === 'string' ? { title: row } : row;
    const name = traits.title.toLowerCase().replace(/ /g, '_');
    const [own, model, thumbnail] = files ?? [name, name, name];
    return {
      animations: { idle: 'idle' },
      scale: 1,
      maxItems: MAX_TOTAL_ITEMS,
      ...shared,
      ...traits,
      gltfPath: `/${folder}/${own}/${model}.gltf`,
      thumbnailPath: `/${folder}/${own}/${thumbnail}%401x.png`,
    };
  });
}

const ON_FLOOR: Partial<ModelTraits> = { behavior: ['FLOOR_ALIGN'] };
const STILL = { animations: undefined };
const UNSCALED = { scale: undefined };
const ROCKS = { animations: { idle: '' }, maxItems: 42 };

/** Every model by category, in display order. Free of settings, so that build tools can load it. */
export const MODEL_PACK = {
  VFX: category('fx', {}, [
    { title: 'Bubbles', animations: { idle: 'Drift' }, scale: 0.02 },
    { title: 'Butterflies', ...UNSCALED },
    { title: 'Cash', ...UNSCALED },
    { title: 'Confetti', scale: 0.02 },
    { title: 'Fireflies', ...UNSCALED },
    { title: 'Leaves', ...UNSCALED },
    'Rain',
    { title: 'Snow', scale: 0.02 },
  ]),
  Game: category('game', {}, [
    { title: 'Chest', maxItems: 78, ...ON_FLOOR },
    {
      title: 'Coin',
      files: ['Coin', 'obj_GameWorld_Coin', 'obj_GameWorld_Coin'],
      animations: { idle: 'coin_idle' },
      scale: 0.5,
      maxItems: 85,
      behavior: [],
    },
    { title: 'Crate', maxItems: 85, ...ON_FLOOR },
    {
      title: 'Mushroom',
      files: ['Mushroom', 'obj_GameWorld_Mushroom', 'obj_GameWorld_Mushroom'],
      animations: { init: 'hop', idle: 'idle' },
      scale: 0.2,
      maxItems: 51,
      behavior: ['WALL_ALIGN', 'FLOOR_ALIGN'],
    },
    { title: 'Potion', animations: { init: 'shake', idle: 'idle' }, maxItems: 85, ...ON_FLOOR },
    { title: 'Star', maxItems: 32, behavior: [] },
    {
      title: 'TNT',
      files: ['TNT', 'TNT_Spin', 'obj_GameWorld_Tnt'],
      animations: { idle: '_Spin', end: 'Explode' },
      scale: 25,
      maxItems: 85,
      ...ON_FLOOR,
    },
    { title: 'Cube', ...STILL, ...ON_FLOOR },
    { title: 'Torch', maxItems: 78, ...STILL },
  ]),
  Lucky: category('lucky', {}, [
    { title: 'Cat Clock', files: ['CatClock', 'obj_CatClock', 'cat_clock'], maxItems: 85, ...UNSCALED },
    { title: 'Daruma', maxItems: 32 },
    { title: 'Flamingo', scale: 75, maxItems: 85 },
    { title: 'Lava Lamp', maxItems: 60 },
    { title: 'Lucky Cat', maxItems: 42 },
    { title: 'Piggy Bank', maxItems: 68 },
    'Pin Wheel',
    { title: 'Tanuki', maxItems: 42 },
    { title: 'Banana', animations: {}, maxItems: 85 },
  ]),
  Comics: category('comic', { maxItems: 51 }, [
    'Boom',
    'Exclamation',
    'Pow',
    'Questionmark',
    'Thought',
    'Zap',
    { title: 'ZZZ', maxItems: MAX_TOTAL_ITEMS },
    'Curse',
  ]),
  Ground: category('ground', {}, [
    'Spring Grass',
    'Spring Daffodil',
    'Spring Echinacea',
    'Fall Grass',
    'Fall Grass Leaves',
    'Fall Leaves',
    { title: 'Rocks Small', files: ['rockSmall', 'rockSmall', 'rocks_small'], scale: 0.2, ...ROCKS },
    { title: 'Rocks Medium', ...ROCKS },
    { title: 'Rocks Large', ...ROCKS },
  ]),
  Trees: category('trees', { scale: 50 }, [
    'Birch Large',
    'Birch Medium',
    'Birch Small',
    'Cherry Realistic',
    'Oak Small',
    { title: 'Oak Large', maxItems: 46 },
    'Conifer Green',
    { title: 'Conifer Snow', maxItems: 85 },
    'Conifer Tall',
  ]),
  Emoji: category('emoji', ON_FLOOR, [
    '100 Emoji',
    'Grin Emoji',
    'Heart Eyes Emoji',
    'Laugh Cry Emoji',
    'Lightning Emoji',
    'Poop Emoji',
    'Trophy Emoji',
    'Two Hearts Emoji',
  ]),
  Audio: category('audio', ON_FLOOR, [
    { title: 'Boombox', files: ['boombox', 'Boombox', 'boombox'], scale: 18, maxItems: 99 },
    { title: 'Cassette', maxItems: 56 },
    'Dot Speaker',
    'Horn Speaker',
    { title: 'Phonograph', maxItems: 85 },
    'Radio',
  ]),
  Wayfind: category('wayfind', ON_FLOOR, [
    'Arrow Wayfind',
    'Chevron Wayfind',
    'Circle Wayfind',
    'Cube Wayfind',
    'Locator Wayfind',
    'Rectangle Wayfind',
    'Reticle Wayfind',
    'Star Wayfind',
    'Warning Wayfind',
  ]),
  Holiday: category('holiday', { animations: {}, ...UNSCALED }, [
    'CandyCane',
    'LampPost',
    'LightWall',
    'PresentA',
    'PresentB',
    'PresentE',
    { title: 'SnowrockA', scale: 1 },
    'SnowrockB',
    { title: 'SnowrockC', scale: 1 },
    { title: 'Snowpile', scale: 1 },
    { title: 'Snowman', scale: 1, maxItems: 44 },
    { title: 'Star', scale: 1 },
  ]),
  Human: category('human', {}, [
    { title: 'Bowtie', maxItems: 85 },
    { title: 'Censored', ...STILL },
    'Googly',
    'Halo',
    { title: 'Horns', ...STILL },
    { title: 'Mustache', maxItems: 85 },
    { title: 'Tiara', files: ['tiara', 'Tiara', 'tiara'], scale: 0.9, maxItems: 24 },
    { title: 'Tophat', maxItems: 42 },
    { title: 'Tutu', maxItems: 28 },
  ]),
  Garden: category('garden', {}, [
    { title: 'Large Blossom', maxItems: 36 },
    { title: 'Medium Blossom', maxItems: 36 },
    { title: 'Small Blossom', maxItems: 36 },
    { title: 'Simple Grass', maxItems: 85 },
    { title: 'Spring Grass', maxItems: 85 },
    { title: 'Summer Grass', maxItems: 85 },
    { title: 'Lantern', files: ['Lantern', 'Lantern', 'lantern'], scale: 0.1, maxItems: 20, ...STILL },
  ]),
};
