import { OxlView } from '#/platform/ar';
import { Tracker } from './Tracker';

interface TarsenSession {
  totalFramesUploaded: number;
  averageUploadTime: number;
  maxUploadTime: number;
  numTrackingUpdates: number;
  currentSessionNumFramesUploaded: number;
  currentSessionNumFramesEnqueued: number;
  trackingStatus?: string;
  currentSessionType?: string;
  currentSessionId?: string;
}

const NEW_SESSION: TarsenSession = {
  totalFramesUploaded: 0,
  averageUploadTime: 0,
  maxUploadTime: 0,
  numTrackingUpdates: 0,
  currentSessionNumFramesUploaded: 0,
  currentSessionNumFramesEnqueued: 0,
};

interface TarsenState {
  /** Keyed by the AR module's handles. */
  sessions: Readonly<Record<string, TarsenSession>>;
  currentARKitTrackingStatus: string;
  trackingStatus: { trackingState: string; trackingStateReason: string };
}

class TarsenTracker extends Tracker<TarsenState> {
  constructor() {
    super({
      sessions: {},
      currentARKitTrackingStatus: 'Unknown',
      trackingStatus: { trackingState: '', trackingStateReason: '' },
    });
    OxlView.onCameraDidChangeTrackingState(({ state, reason }) =>
      this.setState({
        currentARKitTrackingStatus: `${state}_${reason}`,
        trackingStatus: { trackingState: state, trackingStateReason: reason },
      }),
    );
    OxlView.onTrackingResultUpdated(({ sessionHandle, localized }) =>
      this.updateSession(sessionHandle, ({ numTrackingUpdates }) => ({
        numTrackingUpdates: numTrackingUpdates + 1,
        trackingStatus: localized ? 'LOCALIZED' : 'SEARCHING',
      })),
    );
    OxlView.onSensorPacketEnqueued(({ sessionHandle, packetNumber }) =>
      this.updateSession(sessionHandle, () => ({ currentSessionNumFramesEnqueued: packetNumber })),
    );
  }

  private updateSession(
    handle: string | number,
    update: (session: TarsenSession) => Partial<TarsenSession>,
  ): void {
    const { sessions } = this.getState();
    const session = sessions[handle] ?? NEW_SESSION;
    this.setState({ sessions: { ...sessions, [handle]: { ...session, ...update(session) } } });
  }
}

/** The tracking state and the progress of AR sessions. */
export const TarsenStateTracker = new TarsenTracker();
