import { ChangeNotifier } from '#/core/ChangeNotifier';
import { HostAppEvents, WebViewAppEvents } from '#/host/appEvents';
import { isFinalFailure, keepLoading } from '#/loading/keepLoading';
import { loadOnce } from '#/loading/loadOnce';
import { page } from '#/platform/page';
import { HalcyraMapDataService } from '#/players/mapData/HalcyraMapDataService';
import { objectOf, stringOf } from '#/renderer/states';
import type { AppBridge, AppEvent } from './AppBridge';
import { Backend } from './Backend';
import { log } from './log';
import { type Problem, ProblemError } from './problems';
import type { SpaceSession } from './SpaceSession';
import { spaceIDOfPath } from './spaceIDOfPath';
import type { Pose } from './view/CameraMotion';

export interface ViewerState {
  session?: SpaceSession;
  /** 'loading' until the place is on screen, then 'joining' until the layer is mounted. */
  phase: 'loading' | 'joining' | 'ready';
  problem?: Problem;
}

/** After this long without a frame, a message replaces the spinner. Loading continues. */
const SLOW_LOAD_MS = 30_000;

const needsReload = (error: unknown) =>
  [error, objectOf(error).cause].some((failure) => objectOf(failure).needsReload === true);

/** Opens one space at a time, and connects it with the app. */
export class Viewer {
  state: ViewerState = { phase: 'loading' };
  private readonly backend = new Backend(() => this.bridge.token());
  private readonly notifier = new ChangeNotifier();
  private spaceID: string | undefined;
  /** The space that the app requested while this one had changes that could not be saved. */
  private nextSpaceID: string | undefined;
  /** Counts the calls to `open`, so that a superseded call can stop. */
  private attempt = 0;
  /** App events received before the layer was mounted. */
  private pendingEvents: AppEvent[] = [];
  private lastResponse: Promise<void> | undefined;
  private cancelStep: (() => void) | undefined;
  private slowTimer: ReturnType<typeof setTimeout> | undefined;
  /** Whether the 3D code is missing, and only a new page can download it. */
  private needsReload = false;

  constructor(private readonly bridge: AppBridge) {}

  async start(path: string): Promise<void> {
    this.bridge.onEvent((event) => this.onAppEvent(event));
    this.spaceID = spaceIDOfPath(path);
    await this.bridge.connect();
    await this.open();
  }

  /** Whether the app hosts the page, or the user has opened it directly. */
  get isInApp(): boolean {
    return this.bridge.isInApp;
  }

  readonly subscribe = this.notifier.subscribe;

  /** Saves, then opens the space again from the same viewpoint. */
  readonly retry = (): void => {
    if (this.needsReload) page.reload();
    else this.switchTo(this.nextSpaceID ?? this.spaceID);
  };

  readonly dismiss = (): void => {
    this.nextSpaceID = undefined;
    this.setState({ ...this.state, problem: undefined });
  };

  private async switchTo(spaceID: string | undefined): Promise<void> {
    const { session } = this.state;
    this.dismiss();
    const result = await session?.layer?.save();
    if (session !== this.state.session) return;
    if (result === 'failed') {
      this.nextSpaceID = spaceID;
      this.setState({ ...this.state, problem: 'unsaved' });
      return;
    }
    const isSameSpace = spaceID === this.spaceID;
    if (!isSameSpace) this.bridge.leaveInitialSpace();
    this.spaceID = spaceID;
    await this.open(isSameSpace ? session?.pose() : undefined);
  }

  private async open(pose?: Pose): Promise<void> {
    const attempt = ++this.attempt;
    const isCurrent = () => attempt === this.attempt;
    const report = (problem: Problem | undefined) => {
      if (isCurrent()) this.setState({ ...this.state, problem });
    };
    this.cancelStep?.();
    this.state.session?.dispose();
    this.setState({ phase: 'loading' });
    const { bridge, backend, spaceID } = this;
    clearTimeout(this.slowTimer);
    this.slowTimer = setTimeout(() => report('slow'), SLOW_LOAD_MS);
    try {
      if (!spaceID) throw new ProblemError('badLink');
      const fetchUser = loadOnce(() => backend.fetchUser());
      // Started early. A failure is reported by the step that needs the user.
      fetchUser().catch(() => {});
      const [space, { SpaceSession }] = await this.repeat(
        () => Promise.all([this.prefetch(spaceID), import('./SpaceSession')]),
        report,
      );
      if (!isCurrent()) return;

      const session = new SpaceSession({ ...space, bridge, backend, report });
      this.setState({ ...this.state, session });
      await this.repeat(() => session.showPlace(pose), report);
      if (!isCurrent()) return;
      clearTimeout(this.slowTimer);
      this.setState({ session, phase: 'joining' });
      await this.repeat(async () => session.mountLayer(await fetchUser()), report);
      if (!isCurrent()) return;
      this.setState({ ...this.state, phase: 'ready' });
      for (const event of this.pendingEvents.splice(0)) this.onAppEvent(event);
    } catch (error) {
      if (!isCurrent()) return;
      clearTimeout(this.slowTimer);
      this.needsReload = needsReload(error);
      this.reportFailure(error, report);
    }
  }

  /** Repeats a step of the opening until it succeeds or fails for good. Meanwhile, the problem is shown. */
  private repeat<T>(step: () => Promise<T>, report: (problem: Problem | undefined) => void): Promise<T> {
    return new Promise((resolve, reject) => {
      let hasFailed = false;
      this.cancelStep = keepLoading(step, {
        onLoaded(value) {
          if (hasFailed) report(undefined);
          resolve(value);
        },
        onFailed: (error, isFinal) => {
          hasFailed = true;
          if (isFinal) reject(error);
          else this.reportFailure(error, report);
        },
        isFinal: (error) => (error instanceof ProblemError ? error.isFinal : isFinalFailure(error)),
      });
    });
  }

  private reportFailure(error: unknown, report: (problem: Problem) => void): void {
    log.warn('The space could not be opened', error);
    report(error instanceof ProblemError ? error.problem : 'network');
  }

  /** Fetches the space and starts the requests for its map, while the 3D code downloads. */
  private async prefetch(spaceID: string) {
    const requestMap = (mapID: string) => {
      const mapData = new HalcyraMapDataService(mapID);
      // Started early. A failure is reported by the mesh, which needs them.
      mapData.getExploreAttachments().catch(() => {});
      const fetchFrames = loadOnce(() => this.backend.halcyra.getFramesForMap(mapID));
      fetchFrames().catch(() => {});
      return { mapData, fetchFrames };
    };
    const hint = this.bridge.mapIDHint();
    const early = hint ? requestMap(hint) : undefined;
    const space = await this.backend.fetchSpace(spaceID);
    return { space, ...(early && hint === space.mapID ? early : requestMap(space.mapID)) };
  }

  private async onAppEvent({ event, data }: AppEvent): Promise<void> {
    const layer = this.state.session?.layer;
    if (event === WebViewAppEvents.SAVE_CHECKPOINT) {
      // The app assigns the responses to its requests by their order.
      const saves = Promise.all([layer ? layer.save() : 'skipped', this.lastResponse] as const);
      this.lastResponse = saves.then(([result]) =>
        this.bridge.emit(HostAppEvents.SAVE_CHECKPOINT_RESPONSE, result),
      );
      await this.lastResponse;
    } else if (!layer && event !== WebViewAppEvents.LOAD_MAP) {
      this.pendingEvents.push({ event, data });
    } else {
      layer?.emit(event, data);
      const spaceID = stringOf(objectOf(data).spaceID);
      if (event === WebViewAppEvents.LOAD_MAP && spaceID) await this.switchTo(spaceID);
    }
  }

  private setState(state: ViewerState): void {
    this.state = state;
    this.notifier.notify();
  }
}
