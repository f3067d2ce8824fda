import { assetUrl } from '#/core/config/assetUrl';
import { MODEL_PACK, MODEL_PACK_PATH, type ModelTraits, type PackedModel } from './modelPack';

export { MAX_TOTAL_ITEMS } from './modelPack';

export interface GLTFCatalogItem extends ModelTraits {
  thumbnailUrl: string;
  /** Unique across all catalogs: it is the key of the budget's limit map. */
  gltfUrl: string;
}

/** Entries by category name, in display order. */
export type GLTFCatalog = Record<string, GLTFCatalogItem[]>;

export const AWS_MARVENTO_PATH = assetUrl(MODEL_PACK_PATH);

function withUrls(models: PackedModel[]): GLTFCatalogItem[] {
  return models.map(({ gltfPath, thumbnailPath, ...traits }) => ({
    ...traits,
    gltfUrl: AWS_MARVENTO_PATH + gltfPath,
    thumbnailUrl: AWS_MARVENTO_PATH + thumbnailPath,
  }));
}

export const VFXCatalog = withUrls(MODEL_PACK.VFX);
export const GameCatalog = withUrls(MODEL_PACK.Game);
export const LuckyCatalog = withUrls(MODEL_PACK.Lucky);
export const ComicsCatalog = withUrls(MODEL_PACK.Comics);
export const GroundCatalog = withUrls(MODEL_PACK.Ground);
export const TreesCatalog = withUrls(MODEL_PACK.Trees);
export const EmojiCatalog = withUrls(MODEL_PACK.Emoji);
export const AudioCatalog = withUrls(MODEL_PACK.Audio);
export const WayfindCatalog = withUrls(MODEL_PACK.Wayfind);
export const HolidayCatalog = withUrls(MODEL_PACK.Holiday);
export const HumanCatalog = withUrls(MODEL_PACK.Human);
export const GardenCatalog = withUrls(MODEL_PACK.Garden);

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
