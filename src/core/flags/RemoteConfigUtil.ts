/*
 * Loads remote configuration and rebuilds nested settings from it. `init` sets the defaults, then
 * fetches and activates; `getAllFeatureFlags` takes leaf paths of the form `flattenAllKeys`
 * produces, and reads the JSON stored under their parents.
 */
import { remoteConfig } from '#/platform/vendors/remoteConfig';
import { ChannelLogger } from '#/runtime/logging/log';
import { isRecord } from '../isRecord';
import { messageOf } from '../messageOf';

const log = new ChannelLogger('RemoteConfig');

const DEFAULTS = {
  maintenance: false,
  maintenanceMessage: '',
  forceUpgrade: false,
  minAcceptableVersion: '0.0.0',
};
const CACHE_EXPIRY_S = 3600;

interface NestedConfig {
  [name: string]: unknown;
}

/** Has no prototype, since its keys are external input. */
const emptyObject = (): NestedConfig => Object.create(null);

/** Reads nested settings that the remote service stores under flat keys. */
export class RemoteConfigUtil {
  async init(): Promise<void> {
    await remoteConfig.setDefaults(DEFAULTS);
    try {
      await remoteConfig.fetch(CACHE_EXPIRY_S);
    } catch (error) {
      log.warn(messageOf(error));
    }
    // Separate from the fetch, so that a failed fetch still leads to an activation attempt.
    try {
      await remoteConfig.activate();
    } catch (error) {
      log.warn(`Remote config data not activated: ${error}`);
    }
  }

  /** Returns the paths of all leaves, including empty objects. */
  flattenAllKeys(config: NestedConfig): string[] {
    return Object.entries(config).flatMap(([name, value]) =>
      isRecord(value) && Object.keys(value).length
        ? this.flattenAllKeys(value).map((path) => `${name}_${path}`)
        : [name],
    );
  }

  async getAllFeatureFlags(paths: readonly string[]): Promise<NestedConfig> {
    // Drops the last segment, because a stored value holds a whole group: `a_b` and `a_c` both
    // become `a`, which the set requests once. A path without an underscore stays as it is.
    const keys = new Set(paths.map((path) => path.replace(/_[^_]*$/, '')));
    const values = await remoteConfig.getValues([...keys]);
    const result = emptyObject();
    for (const [key, json] of Object.entries(values)) {
      if (!json) continue;
      const names = key.split('_');
      const last = names.pop() as string;
      let parent = result;
      // Walks down to the parent, creating levels as needed: key `a_b` with the JSON `{"c":1}`
      // ends as `{a: {b: {c: 1}}}`.
      for (const name of names) {
        const existing = parent[name];
        const child = isRecord(existing) ? existing : emptyObject();
        parent[name] = child;
        parent = child;
      }
      // Malformed JSON under one key rejects the whole call.
      parent[last] = JSON.parse(json);
    }
    log.info(`Remote Config Overwrite FLAGS: ${JSON.stringify(result)}`);
    return result;
  }
}
