import { assetUrl } from '#/core/config/assetUrl';
import { MODEL_PACK, MODEL_PACK_PATH, type ModelTraits, type PackedModel } from './modelPack';

export { MAX_TOTAL_ITEMS } from './modelPack';

export interface GLTFCatalogItem extends ModelTraits {
  thumbnailUrl: string;
  /** Unique across all catalogs: its path is the key of the budget's limit map. */
  gltfUrl: string;
}

/** Entries by category name, in display order. */
export type GLTFCatalog = Record<string, GLTFCatalogItem[]>;

/** @public */
export const AWS_MARVENTO_PATH = assetUrl(MODEL_PACK_PATH);

function withUrls(models: PackedModel[]): GLTFCatalogItem[] {
  return models.map(({ gltfPath, thumbnailPath, ...traits }) => ({
    ...traits,
    gltfUrl: AWS_MARVENTO_PATH + gltfPath,
    thumbnailUrl: AWS_MARVENTO_PATH + thumbnailPath,
  }));
}

const VFXCatalog = withUrls(MODEL_PACK.VFX);
const GameCatalog = withUrls(MODEL_PACK.Game);
const LuckyCatalog = withUrls(MODEL_PACK.Lucky);
const ComicsCatalog = withUrls(MODEL_PACK.Comics);
const GroundCatalog = withUrls(MODEL_PACK.Ground);
const TreesCatalog = withUrls(MODEL_PACK.Trees);
const EmojiCatalog = withUrls(MODEL_PACK.Emoji);
const AudioCatalog = withUrls(MODEL_PACK.Audio);
const WayfindCatalog = withUrls(MODEL_PACK.Wayfind);
const HolidayCatalog = withUrls(MODEL_PACK.Holiday);
const HumanCatalog = withUrls(MODEL_PACK.Human);
const GardenCatalog = withUrls(MODEL_PACK.Garden);

/** @public */
export {
  AudioCatalog,
  ComicsCatalog,
  EmojiCatalog,
  GameCatalog,
  GardenCatalog,
  GroundCatalog,
  HolidayCatalog,
  HumanCatalog,
  LuckyCatalog,
  TreesCatalog,
  VFXCatalog,
  WayfindCatalog,
};

/** Always shown. */
export const GLTFCatalogs = {
  VFX: VFXCatalog,
  Game: GameCatalog,
  Lucky: LuckyCatalog,
  Comics: ComicsCatalog,
  Ground: GroundCatalog,
  Trees: TreesCatalog,
  Emoji: EmojiCatalog,
  Audio: AudioCatalog,
  Wayfind: WayfindCatalog,
} satisfies GLTFCatalog;

/** Shown when the flag `enableNewAssets` is on. */
export const ExperimentalCatalogs = { Holiday: HolidayCatalog, Human: HumanCatalog } satisfies GLTFCatalog;

/** Never shown, but stored scenes may hold these models, and they count for the budget's ceiling. */
export const LegacyCatalogs = { Garden: GardenCatalog } satisfies GLTFCatalog;
