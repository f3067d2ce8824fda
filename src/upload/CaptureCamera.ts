import type { ARSessionState, CaptureAR, MappingState } from '#/app/contexts/ARContext';
import { ChangeNotifier } from '#/core/ChangeNotifier';
import { ERRORS } from '#/core/constants/ERRORS';
import type { ArConfiguration, OxlView, Subscription } from '#/platform/ar/types';
import { ChannelLogger } from '#/runtime/logging/log';

const log = new ChannelLogger('ARContext');

/** The session handle of packets that are recorded to files. */
const NO_SESSION = -1;

const DEFAULT_CONFIGURATION: ArConfiguration = {
  tracking: 'ARWorldTrackingConfiguration',
  detection: { detectPlanes: true, detectImages: [] },
  transition: { resetTracking: true, removeExistingAnchors: true },
  disableEnvironmentLighting: false,
};

export type CameraModule = Pick<
  OxlView,
  | 'startARWithConfiguration'
  | 'stopAR'
  | 'startSensorCapture'
  | 'stopSensorCapture'
  | 'onDidFailWithError'
  | 'onCameraDidChangeTrackingState'
  | 'onSensorCaptureFailed'
  | 'onSensorPacketEnqueued'
  | 'onKeyframeAccepted'
  | 'getEmitter'
>;

function fail(message: string): never {
  log.error(message);
  throw new Error(message);
}

/** Owns the AR camera session and the sensor recording. */
export class CaptureCamera {
  private value: CaptureAR;
  private pendingStart: Promise<void> | null = null;
  private isStarting = false;
  private readonly notifier = new ChangeNotifier();

  constructor(private readonly ar: CameraModule) {
    this.value = {
      startAR: this.startAR,
      stopAR: this.stopAR,
      beginVideoMapping: this.beginVideoMapping,
      endVideoMapping: this.endVideoMapping,
      sessionState: null,
      mappingState: null,
    };
  }

  /** Returns the same object until the state changes. */
  readonly getValue = (): CaptureAR => this.value;

  readonly subscribe = this.notifier.subscribe;

  /** Subscribes to the events of the AR module. Returns an unsubscribe function. */
  connect(): () => void {
    const { ar } = this;
    const subscriptions: Subscription[] = [
      ar.onDidFailWithError(({ message }) => this.setSession({ state: 'failure', reason: message })),
      ar.onCameraDidChangeTrackingState(({ state, reason }) => {
        if (this.value.sessionState) this.setSession({ state, reason });
        else {
          log.warn(
            'got a tracking state update but AR must have been started somewhere outside this context!',
          );
        }
      }),
      ar.onSensorCaptureFailed(() => {
        const { mappingState } = this.value;
        if (mappingState) this.setMapping({ ...mappingState, hasFailed: true });
      }),
      ar.onSensorPacketEnqueued(({ sessionHandle, packetNumber }) => {
        const { mappingState } = this.value;
        if (!mappingState) {
          log.warn(
            'got an enqueued packet but mapping must have been started somewhere outside this context!',
          );
        } else if (mappingState.nativeHandle !== sessionHandle) {
          log.warn('got an enqueued packet but a different session handle!');
        } else {
          const progress = Math.max(mappingState.progress, packetNumber);
          this.setMapping({ ...mappingState, progress });
        }
      }),
      ar.onKeyframeAccepted(() => {
        const { mappingState } = this.value;
        if (mappingState?.nativeHandle !== NO_SESSION) return;
        // Emitted to every packet listener, including the one above.
        const packet = { sessionHandle: NO_SESSION, packetNumber: mappingState.progress + 1 };
        ar.getEmitter().emit('TARSEN_PACKET_WRITTEN', packet);
      }),
    ];
    return () => {
      for (const subscription of subscriptions) subscription.remove();
    };
  }

  private readonly startAR = (configuration: ArConfiguration = DEFAULT_CONFIGURATION): void => {
    if (this.value.sessionState) fail(ERRORS.DOUBLE_STARTING_AR);
    // Set first: the call may emit a failure synchronously.
    this.setSession({ state: 'Starting', reason: 'Just invoked' });
    try {
      this.ar.startARWithConfiguration(configuration);
    } catch (error) {
      this.setSession(null);
      throw error;
    }
  };

  private readonly stopAR = (): void => {
    if (!this.value.sessionState) fail(ERRORS.DOUBLE_STOPPING_AR);
    this.ar.stopAR();
    this.setSession(null);
  };

  private readonly beginVideoMapping = async (
    videoURI: string,
    protoURI: string,
    hd = false,
  ): Promise<void> => {
    // A second call must not replace the pending start.
    if (this.value.mappingState || this.isStarting) fail(ERRORS.DOUBLE_BEGIN_VIDEO);
    this.isStarting = true;
    this.pendingStart = this.start(videoURI, protoURI, hd).finally(() => {
      this.isStarting = false;
    });
    return this.pendingStart;
  };

  private async start(videoURI: string, protoURI: string, hd: boolean): Promise<void> {
    log.debug('Beginning video mapping!');
    await this.ar.startSensorCapture({ videoURI, protoURI, hd });
    this.setMapping({ progress: 0, nativeHandle: NO_SESSION });
  }

  private readonly endVideoMapping = async (): Promise<void> => {
    const { pendingStart } = this;
    await pendingStart;
    // A concurrent call may have stopped the recording meanwhile.
    if (!pendingStart || this.pendingStart !== pendingStart) {
      fail(ERRORS.END_MAPPING_CALLED_WITHOUT_AN_ACTIVE_SESSION);
    }
    this.pendingStart = null;
    try {
      await this.ar.stopSensorCapture();
    } catch (error) {
      log.warn('Failed to stop the recording', error);
      fail(ERRORS.ERROR_STOPPING_SENSOR_CAPTURE);
    } finally {
      this.setMapping(null);
    }
  };

  private setSession(sessionState: ARSessionState | null): void {
    this.publish({ ...this.value, sessionState });
  }

  private setMapping(mappingState: MappingState | null): void {
    this.publish({ ...this.value, mappingState });
  }

  private publish(value: CaptureAR): void {
    this.value = value;
    this.notifier.notify();
  }
}
