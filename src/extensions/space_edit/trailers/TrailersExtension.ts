import type { ExtensionAPI } from '#/editor/contract/ExtensionAPI';
import { ExtensionBase } from '#/editor/contract/ExtensionBase';
import { WebViewAppEvents } from '#/host/appEvents';
import { lookAt } from '#/host/manipulation/rotations';
import { type LifecyclePayload, nonNull, Quaternion, Vector3 } from '#/runtime';
import { SpaceField } from '../SpaceField';
import { TrailerPath } from './TrailerPath';
import { TrailersConstants } from './TrailersConstants';
import { TrailersGraphQLClient } from './TrailersGraphQLClient';
import { type Point, parseTrailerRecord, type StoredClip, stringifyTrailerRecord } from './trailerRecord';

const { FRAME_DURATION, MAX_DURATION } = TrailersConstants;
const SAVE_INPUTS = [WebViewAppEvents.LEGACY_ENABLE_UI, WebViewAppEvents.SAVE_CHECKPOINT] as const;

export interface ClipSummary {
  frames: number;
  segments: number;
}

interface PlaybackState {
  /** False while the stored trailer is being read. */
  isLoaded: boolean;
  playing: boolean;
  /** True for the one frame in which the preview returns to the first clip. */
  loopToStart: boolean;
  /** The clip being played, or else the last one, which is being edited. */
  activeClip: number;
  saveDisabled: boolean;
  confirmClearFrames: boolean;
}

/** Everything that follows from the clips and from whether they are playing. */
function summarize(paths: readonly TrailerPath[], playing: boolean) {
  const clips = paths.map(
    (path): ClipSummary => ({ frames: path.getNumFrames(), segments: path.getNumSegments() }),
  );
  const numFrames = clips.reduce((sum, clip) => sum + clip.frames, 0);
  const numSegments = clips.reduce((sum, clip) => sum + clip.segments, 0);
  const hasReachedMaxDuration = numSegments * FRAME_DURATION >= MAX_DURATION;
  return {
    playing,
    activeClip: playing ? 0 : clips.length - 1,
    clips,
    numFrames,
    numSegments,
    numClips: clips.length,
    // Only the last clip can lack a segment, so these are the first ones.
    numValidClips: clips.filter((clip) => clip.segments > 0).length,
    hasReachedMaxDuration,
    addKeyframeDisabled: playing || hasReachedMaxDuration,
    addClipDisabled: playing || hasReachedMaxDuration || !clips.at(-1)?.segments,
    deleteAndClearDisabled: playing || (clips.length === 1 && numFrames === 0),
  };
}

export type TrailersState = PlaybackState & ReturnType<typeof summarize>;

const orientation = new Quaternion();

/** Records camera keyframes in clips, previews them as a looping flight and saves them as the space's trailer path. */
export class TrailersExtension extends ExtensionBase<TrailersState> {
  private paths = [new TrailerPath()];
  override state = {
    ...summarize(this.paths, false),
    isLoaded: false,
    loopToStart: false,
    saveDisabled: true,
    confirmClearFrames: false,
  };

  private trailer!: SpaceField;
  /** Time played in the active clip. */
  private _elapsedMs = 0;
  private readonly poseBeforePreview = { position: new Vector3(), quaternion: new Quaternion() };

  override mount(api: ExtensionAPI): void {
    super.mount(api);
    const client = new TrailersGraphQLClient(api.graphQLClient, api.space.spaceID);
    this.trailer = new SpaceField(api.graphQLClient, {
      read: () => client.getTrailerPathData(),
      write: (record) => client.setTrailerPathData(record),
    });
    for (const input of SAVE_INPUTS) api.inputEmitter.on(input, this.saveChanges);
  }

  override unmount(): void {
    for (const input of SAVE_INPUTS) this.api.inputEmitter.remove(input, this.saveChanges);
    this.trailer.close();
    super.unmount();
  }

  override onEnterFocus(): void {
    const loading = this.trailer.load((record) => this.loadFrames(parseTrailerRecord(record)));
    // Unsaved changes stay, so nothing is read.
    this.setState({ isLoaded: this.trailer.isDirty });
    void loading.then(() => this.setState({ isLoaded: true }));
  }

  override onExitFocus(): void {
    if (this.state.playing) this.stopPreview();
    this.setState({ confirmClearFrames: false });
  }

  override releaseCamera(next: () => void): void {
    if (this.state.playing) this.stopPreview();
    next();
  }

  override onUpdate({ deltaTime }: LifecyclePayload): void {
    if (!this.state.playing) return;
    if (this.state.loopToStart) this.setState({ loopToStart: false });
    this._elapsedMs += deltaTime * 1000;
    if (this._elapsedMs >= this.activeDuration()) {
      const activeClip = (this.state.activeClip + 1) % this.state.numValidClips;
      this._elapsedMs = 0;
      this.setState({ activeClip, loopToStart: activeClip === 0 });
    }
    const path = this.activePath();
    const progress = this._elapsedMs / this.activeDuration();
    const position = path.getPositionPoint(progress);
    this.api.viewUtils.setPosition(position);
    this.api.viewUtils.setQuaternion(lookAt(position, path.getTargetPoint(progress), orientation));
  }

  /** Records the camera as a keyframe, with its target one unit ahead. */
  addFrame(): void {
    const { viewUtils } = this.api;
    const position = viewUtils.getPosition(new Vector3());
    const target = new Vector3(0, 0, -1)
      .applyQuaternion(viewUtils.getQuaternion(new Quaternion()))
      .add(position);
    this.addFrameManual(target, position);
    this.markChanged();
  }

  addFrameManual(target: Point, position: Point): void {
    const path = this.activePath();
    path.addFrame(new Vector3().copy(target), new Vector3().copy(position));
    path.generateCurves();
    this.refresh();
  }

  addClip(): void {
    this.paths.push(new TrailerPath());
    this.refresh();
  }

  /** Takes back the last keyframe, or the last clip if it is empty. */
  delete(): void {
    const path = this.activePath();
    if (path.getNumFrames() > 0) {
      path.deleteFrame();
      path.generateCurves();
      this.refresh();
      this.markChanged();
    } else if (this.paths.length > 1) {
      this.paths.pop();
      this.refresh();
    }
  }

  onShowConfirmClearFrameDialog(): void {
    this.setState({ confirmClearFrames: true });
  }

  onHideConfirmClearFrameDialog(): void {
    this.setState({ confirmClearFrames: false });
  }

  /** Empties the editor. The stored trailer stays until another one is saved. */
  clearFrames(): void {
    if (this.state.playing) this.stopPreview();
    this.paths = [new TrailerPath()];
    this.refresh();
  }

  /** Replaces the clips with the stored ones, followed by an empty clip. */
  loadFrames(stored: readonly StoredClip[] | null): void {
    if (!stored) return;
    this.clearFrames();
    for (const { positions, targets } of stored) {
      for (const [i, position] of positions.entries()) this.addFrameManual(nonNull(targets[i]), position);
      this.addClip();
    }
  }

  togglePlayPause(): void {
    if (this.state.playing) this.stopPreview();
    else if (this.state.numValidClips > 0) this.startPreview();
  }

  saveTrailer(): void {
    if (!this.state.saveDisabled) this.save();
  }

  private save(): void {
    if (this.state.numSegments === 0) return;
    this.setState({ saveDisabled: true });
    this.trailer.save(
      stringifyTrailerRecord(this.paths),
      () => this.api.space.makeRepublishable(),
      () => this.setState({ saveDisabled: false }),
    );
  }

  private readonly saveChanges = (): void => {
    if (this.trailer.isDirty) this.save();
  };

  private markChanged(): void {
    // The app then waits for a save before it closes the editor.
    if (!this.trailer.isDirty) this.api.space.makeRepublishable();
    this.trailer.isDirty = true;
  }

  private startPreview(): void {
    const { viewUtils } = this.api;
    this._elapsedMs = 0;
    this.setState({ ...summarize(this.paths, true), saveDisabled: false });
    viewUtils.getPosition(this.poseBeforePreview.position);
    viewUtils.getQuaternion(this.poseBeforePreview.quaternion);
    viewUtils.disableControls();
  }

  private stopPreview(): void {
    const { viewUtils } = this.api;
    this.setState({ ...summarize(this.paths, false), saveDisabled: true, loopToStart: false });
    viewUtils.enableControls();
    viewUtils.setPosition(this.poseBeforePreview.position);
    viewUtils.setQuaternion(this.poseBeforePreview.quaternion);
  }

  private refresh(): void {
    this.setState(summarize(this.paths, this.state.playing));
  }

  private activePath(): TrailerPath {
    return nonNull(this.paths[this.state.activeClip]);
  }

  private activeDuration(): number {
    return this.activePath().getNumSegments() * FRAME_DURATION;
  }
}
