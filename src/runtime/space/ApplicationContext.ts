import type { HalcyraClient } from '../http/HalcyraClient';
import type { PlatformContext } from './PlatformContext';

/** The signed-in user. */
export interface UserConfig {
  id?: string | null;
  userName?: string | null;
  groups?: ReadonlySet<string>;
}

/** State shared by all layers of one user on one device. */
export class ApplicationContext {
  constructor(
    readonly platformContext: PlatformContext,
    readonly halcyraClient: HalcyraClient,
    private readonly userConfig?: UserConfig | null,
  ) {}

  getUserInfo(): UserConfig | null | undefined {
    return this.userConfig;
  }
}
