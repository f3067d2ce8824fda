import { remoteConfig } from '#/platform/vendors/remoteConfig';
import { ChannelLogger } from '#/runtime/logging/log';

const log = new ChannelLogger('RemoteConfig');

const DEFAULTS = {
  maintenance: false,
  maintenanceMessage: '',
  forceUpgrade: false,
  minAcceptableVersion: '0.0.0',
};
const CACHE_EXPIRY_S = 3600;

interface Nested {
  [name: string]: unknown;
}

const isRecord = (value: unknown): value is Nested =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Its keys are external input, so it has no prototype. */
const emptyRecord = (): Nested => Object.create(null);

/** Reads nested settings that the remote service stores under flat keys. */
export class RemoteConfigUtil {
  async init(): Promise<void> {
    await remoteConfig.setDefaults(DEFAULTS);
    try {
      await remoteConfig.fetch(CACHE_EXPIRY_S);
    } catch (error) {
      log.warn(error instanceof Error ? error.message : error);
    }
    try {
      await remoteConfig.activate();
    } catch (error) {
      log.warn(`Remote config data not activated: ${error}`);
    }
  }

  /** Returns the paths of all leaves, including empty objects. */
  flattenAllKeys(record: Nested): string[] {
    return Object.entries(record).flatMap(([name, value]) =>
      isRecord(value) && Object.keys(value).length
        ? this.flattenAllKeys(value).map((path) => `${name}_${path}`)
        : [name],
    );
  }

  async getAllFeatureFlags(paths: readonly string[]): Promise<Nested> {
    const keys = new Set(paths.map((path) => path.replace(/_[^_]*$/, '')));
    const values = await remoteConfig.getValues([...keys]);
    const result = emptyRecord();
    for (const [key, text] of Object.entries(values)) {
      if (!text) continue;
      const names = key.split('_');
      const last = names.pop() as string;
      let place = result;
      for (const name of names) {
        const held = place[name];
        const inner = isRecord(held) ? held : emptyRecord();
        place[name] = inner;
        place = inner;
      }
      place[last] = JSON.parse(text);
    }
    log.info(`Remote Config Overwrite FLAGS: ${JSON.stringify(result)}`);
    return result;
  }
}
