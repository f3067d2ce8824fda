import {
  type AtmospherePreset,
  AtmospherePresetAtKey,
  DEFAULT_ATMOSPHERE,
  isAtmosphereKey,
} from '#/editor/atmospherics/AtmosphericsCatalog';
import { AtmosphericsManager, GroundTagComponent } from '#/editor/atmospherics/AtmosphericsManager';
import type { ExtensionAPI } from '#/editor/contract/ExtensionAPI';
import { ExtensionBase } from '#/editor/contract/ExtensionBase';
import { ExtensionModes } from '#/editor/contract/ExtensionModes';
import { ChannelLogger, RoomActions, ViewModes } from '#/runtime';
import { FilterConstants } from './FilterConstants';
import { FilterGestureContainer } from './FilterGestureContainer';
import { PlaneManipulator } from './PlaneManipulator';

const log = new ChannelLogger('filter');

/** Lets the owner choose the space's sky and ground, and the height of the ground. Both are kept in the scene. */
export class FilterExtension extends ExtensionBase<{ selectedFilter: AtmospherePreset }> {
  override state = { selectedFilter: AtmospherePresetAtKey(DEFAULT_ATMOSPHERE) };
  /** The preset that the scene had when the panel last read it. */
  private sceneKey = '';
  /** The preset that was pressed last. */
  private pressed: AtmospherePreset | null = null;
  private gestures!: FilterGestureContainer;
  private manipulator!: PlaneManipulator;

  override mount(api: ExtensionAPI): void {
    super.mount(api);
    this.readSelectedFilter();
    this.logEvent(FilterConstants.ANALYTICS_INITIAL_MOOD, this.state.selectedFilter.key);
    this.gestures = new FilterGestureContainer(api);
    this.manipulator = new PlaneManipulator(this.gestures, api, this);
    api.actionEmitter.on(
      RoomActions.RESET_ROOM,
      () => void this.changeFilterTo(AtmospherePresetAtKey(DEFAULT_ATMOSPHERE)),
    );
  }

  override onEnterFocus(): void {
    this.readSelectedFilter();
    this.updateGestures();
  }

  override onExitFocus(): void {
    this.updateGestures();
  }

  override onChangeMode(): void {
    this.updateGestures();
  }

  /** Another editor may change the sky while the panel is open. */
  override onUpdate(): void {
    if (this.isFocused && AtmosphericsManager.GetCurrentKey(this.api.scene) !== this.sceneKey)
      this.readSelectedFilter();
  }

  async changeFilterTo(preset: AtmospherePreset): Promise<void> {
    const { key } = preset;
    const { scene, space } = this.api;
    // While the panel is closed, it does not follow the other editors.
    if (key === this.state.selectedFilter.key && key === AtmosphericsManager.GetCurrentKey(scene)) return;
    this.pressed = preset;
    this.setState({ selectedFilter: preset });
    // Only the default preset shows the space's own sky, and it has a fallback.
    const skyUrl = await space.getDefaultSkyTextureURL().catch((error) => {
      log.warn("Could not get the space's sky", error);
      return null;
    });
    if (this.pressed !== preset) return;
    for (const entity of AtmosphericsManager.GetEntities(scene)) this.api.ownership.requestOwnership(entity);
    AtmosphericsManager.SetCurrent(scene, skyUrl, key);
    AtmosphericsManager.SetVisible(scene, true, key);
    space.setAtmospherics(key);
    space.makeRepublishable();
    this.logEvent(FilterConstants.ANALYTICS_SET_MOOD, key);
  }

  isGroundVisible(): boolean {
    return this.api.viewMode() === ViewModes.REMOTE && AtmosphericsManager.IsGroundVisible(this.api.scene);
  }

  private readSelectedFilter(): void {
    const key = AtmosphericsManager.GetCurrentKey(this.api.scene);
    this.sceneKey = key;
    const selectedFilter = AtmospherePresetAtKey(isAtmosphereKey(key) ? key : DEFAULT_ATMOSPHERE);
    if (selectedFilter !== this.state.selectedFilter) this.setState({ selectedFilter });
  }

  private updateGestures(): void {
    const isEditing = this.isFocused && this.mode === ExtensionModes.Edit;
    this.manipulator.setPlane(this.api.scene.tryGetFirstWithComponent(GroundTagComponent));
    this.gestures.setEnabled(isEditing);
    if (!isEditing) this.manipulator.endDrag();
  }

  private logEvent(name: string, atmosphericsKey: string): void {
    this.api.analytics.logEvent(name, { space: this.api.space.spaceID, atmosphericsKey });
  }
}
