import { OxlView, setCameraTouchEnabled } from '#/platform/ar';
import { Analytics, type LayoutName, type PlatformContext, ViewUtils } from '#/runtime';
import { OxlError } from '#/runtime/errors/OxlError';
import type { ARSessionInterface } from './arSession';
import { NativeAR } from './NativeAR';
import { NativeDeviceCapabilities } from './NativeDeviceCapabilities';
import { NativeLocalStorage } from './NativeLocalStorage';
import { NativeRenderingSettings } from './NativeRenderingSettings';
import { NativeUtils } from './NativeUtils';

export interface NativePlatformOptions<Session extends ARSessionInterface> {
  arSession: Session | null;
  isRemotePlay?: boolean;
  logEvent?: ConstructorParameters<typeof Analytics>[0];
}

/** The phone's platform services for layers. */
export class NativePlatformContext<Session extends ARSessionInterface = ARSessionInterface>
  implements PlatformContext
{
  readonly ar: NativeAR<Session>;
  readonly renderingSettings = new NativeRenderingSettings(OxlView);
  readonly deviceCapabilities = new NativeDeviceCapabilities(OxlView);
  readonly storage = new NativeLocalStorage();
  readonly utils: NativeUtils;
  readonly viewUtils = new ViewUtils();
  readonly analytics: Analytics;

  constructor({ arSession, isRemotePlay = false, logEvent }: NativePlatformOptions<Session>) {
    this.ar = new NativeAR(OxlView, arSession);
    this.utils = new NativeUtils(OxlView, isRemotePlay);
    this.analytics = new Analytics(logEvent);
    const { enableControls, disableControls } = this.viewUtils;
    this.viewUtils.enableControls = () => {
      enableControls();
      setCameraTouchEnabled(true);
    };
    this.viewUtils.disableControls = () => {
      disableControls();
      setCameraTouchEnabled(false);
    };
  }

  layout(): LayoutName {
    return 'Mobile';
  }

  setLayout(_layout: LayoutName): void {
    throw new OxlError('You cannot set the layout on a NativePlatformContext');
  }
}
