import { isRecord } from '#/core/isRecord';
import { GameConstants } from '../GameConstants';
import wireDefaults from './defaultConfig.json';
import { jsonToCamelObjectKeysOnly } from './keyCase';

interface SurfaceAsset {
  gltfUrl: string;
  overrideMaterial: boolean;
  map: string;
  normalMap: string;
  xRepeat: number;
}

/** The members of the configuration that the game reads. Asset paths are URLs or relative to the asset host. */
export interface GameConfig {
  playerFeedback: {
    titleScreen: { pointsMsg: string; pointsSuffix: string; title: string[]; author: string };
    howToPlayScreen: { pointsMsg: string; coinsMsg: string; ballMsg: string; extraTutorialWidth: number };
  };
  /** Without a model the ball is a red box. */
  ball: { gltfUrl: string };
  /** One for each coin tier. Without a model it is the default coin. */
  collectables: { gltfUrl: string }[];
  surfaceAssets: SurfaceAsset[];
  debug: { showColliders: boolean; startLevelAt: number };
}

export const defaultConfig = jsonToCamelObjectKeysOnly(JSON.stringify(wireDefaults)) as GameConfig;

const NO_MODEL = { gltfUrl: '' };
const NO_SURFACE: SurfaceAsset = { ...NO_MODEL, overrideMaterial: false, map: '', normalMap: '', xRepeat: 1 };

/** Validates a received configuration. Members that are missing or of the wrong type take their defaults. */
export function readConfig(data: Record<string, unknown>): GameConfig {
  const config = withDefaults(data, defaultConfig);
  const { titleScreen } = config.playerFeedback;
  titleScreen.title = titleScreen.title.map((line) => withDefaults(line, ''));
  if (isRecord(data.ball)) config.ball = withDefaults(data.ball, NO_MODEL);
  config.collectables = config.collectables
    .slice(0, GameConstants.COIN_POINT_VALUE.length)
    .map((kind) => withDefaults(kind, NO_MODEL));
  config.surfaceAssets = config.surfaceAssets
    .map((asset) => withDefaults(asset, NO_SURFACE))
    .filter(({ gltfUrl }) => gltfUrl);
  return config;
}

/** Returns a copy of `value` in the shape of `defaults`. The items of arrays are not checked. */
function withDefaults<T>(value: unknown, defaults: T): T {
  if (Array.isArray(defaults)) return (Array.isArray(value) ? value : defaults) as T;
  if (!isRecord(defaults)) return typeof value === typeof defaults ? (value as T) : defaults;
  const given = isRecord(value) ? value : {};
  return Object.fromEntries(
    Object.entries(defaults).map(([key, fallback]) => [key, withDefaults(given[key], fallback)]),
  ) as T;
}
