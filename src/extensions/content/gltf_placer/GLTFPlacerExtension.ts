import type { ExtensionAPI } from '#/editor/contract/ExtensionAPI';
import { ExtensionBase } from '#/editor/contract/ExtensionBase';
import { ExtensionFocusComponent, ExtensionFocusFilters } from '#/editor/contract/ExtensionFocusComponent';
import { ExtensionModes } from '#/editor/contract/ExtensionModes';
import { ManipulationExcluderComponent } from '#/editor/contract/ManipulationExcluderComponent';
import { DragFromUIPlacer } from '#/editor/placement/DragFromUIPlacer';
import { SurfaceLollyPlacer } from '#/editor/placement/SurfaceLollyPlacer';
import {
  AnimationMixerComponent,
  clamp,
  type Entity,
  GLTFModelComponent,
  LifecycleInputs,
  nonNull,
  Range,
  RoomActions,
  TransformComponent,
  Vector3,
  ViewModes,
  VisibleComponent,
} from '#/runtime';
import { GLTFBudget } from './GLTFBudget';
import {
  ExperimentalCatalogs,
  type GLTFCatalog,
  type GLTFCatalogItem,
  GLTFCatalogs,
  LegacyCatalogs,
} from './GLTFCatalogs';
import { GLTFDragManager } from './GLTFDragManager';
import { GLTFPlacerComponent } from './GLTFPlacerComponent';

export const GLTF_PLACER_NAME = 'gltf-placer';

const AR_SCALE_RANGE = new Range(0.05, 0.7);
/** Clips start at a random offset of up to this many seconds, so that copies do not move in step. */
const MAX_CLIP_OFFSET = 2;

interface GLTFPlacerState {
  /** The categories that are shown. */
  catalog: GLTFCatalog;
  categories: string[];
  selectedCategory: string;
  /** The entry last chosen in each category. */
  selectedCategoryCatalogIndex: Record<string, number>;
  /** Whether the entry grid is open. */
  showPicker: boolean;
  gltfFootprint: number;
  isDraggingObject: boolean;
}

/** Places catalog models in a space, within a budget: by a tap in AR, by a drag from the panel elsewhere. */
export class GLTFPlacerExtension extends ExtensionBase<GLTFPlacerState> {
  placer!: SurfaceLollyPlacer | DragFromUIPlacer;
  private budget!: GLTFBudget;
  private previewEntry = nonNull(GLTFCatalogs.VFX[0]);
  private preview!: Entity;
  /** The next frame or move passes the preview to the placer. By then the panel has chosen the entry being dragged. */
  private isHandOverDue = false;

  override mount(api: ExtensionAPI): void {
    super.mount(api);
    const catalog = { ...GLTFCatalogs, ...(api.composerFlags.enableNewAssets ? ExperimentalCatalogs : null) };
    const categories = Object.keys(catalog);
    this.state = {
      catalog,
      categories,
      selectedCategory: nonNull(categories[0]),
      selectedCategoryCatalogIndex: Object.fromEntries(categories.map((category) => [category, 0])),
      showPicker: false,
      gltfFootprint: 0,
      isDraggingObject: false,
    };
    this.budget = new GLTFBudget([GLTFCatalogs, ExperimentalCatalogs, LegacyCatalogs]);

    api.actionEmitter.on(RoomActions.RESET_ROOM, this._resetRoom);
    api.inputEmitter.on(LifecycleInputs.UPDATE, this.handOverIfDue);
    api.inputEmitter.on(LifecycleInputs.UI_UPDATE, this.recountIfChanged);
    api.selection.onSelectionChanged(this._onSelectedEntityChanged);

    const parent = api.scene.getEntityIDForCoordinateSystem(api.ar.localCoordinateSystem());
    this.preview = api.scene
      .createEntity()
      .attach(new VisibleComponent({ visible: false }))
      .attach(new TransformComponent({ parent }))
      .attach(new AnimationMixerComponent())
      .attach(new ManipulationExcluderComponent())
      .attach(new GLTFModelComponent());
    this.placer =
      api.viewMode() === ViewModes.AR
        ? new SurfaceLollyPlacer(api, this.preview, AR_SCALE_RANGE, this._onPlace)
        : this.createDragPlacer();
    this.changePreviewGLTFTo(this.previewEntry);
  }

  override onEnterFocus(): void {
    this._updatePlacerEnabled();
  }

  override onExitFocus(): void {
    this._updatePlacerEnabled();
  }

  override onChangeMode(): void {
    this._updatePlacerEnabled();
  }

  changePreviewGLTFTo(entry: GLTFCatalogItem): void {
    this.previewEntry = entry;
    const scale = new Vector3().setScalar(entry.scale ?? 1);
    this.preview.get(GLTFModelComponent).setState({ uri: entry.gltfUrl, scale });
    this.preview.setName(entry.title);
    this.placer.reset();

    const { catalog, selectedCategory, selectedCategoryCatalogIndex: indexes } = this.state;
    const index = catalog[selectedCategory]?.indexOf(entry) ?? -1;
    if (index >= 0)
      this.setState({ selectedCategoryCatalogIndex: { ...indexes, [selectedCategory]: index } });
    if (this.placer instanceof SurfaceLollyPlacer) this.isHandOverDue = true;
  }

  /** The entry last chosen in a category. */
  rememberedEntry(category: string): GLTFCatalogItem {
    const { catalog, selectedCategoryCatalogIndex } = this.state;
    return nonNull(catalog[category]?.[selectedCategoryCatalogIndex[category] ?? 0]);
  }

  /** Makes the category's remembered entry the preview. */
  selectCategory(category: string): void {
    if (category !== this.state.selectedCategory) this.changePreviewGLTFTo(this.rememberedEntry(category));
    this.setState({ selectedCategory: category });
  }

  readonly togglePicker = (): void => this.setState({ showPicker: !this.state.showPicker });

  readonly hidePicker = (): void => this.setState({ showPicker: false });

  /** Deletes any selection, not only a placed model. */
  readonly onRequestDeleteSelected = (): void => {
    const selected = this.api.selection.getSelection();
    if (!selected) return;
    this.logEvent('gltfplacer_delete', selected);
    this.api.selection.requestDeleteSelection();
  };

  canPlace(): boolean {
    return this.state.gltfFootprint < this.maxFootprint();
  }

  /** A drag that began below the ceiling may still finish. */
  isPlacingAllowed(): boolean {
    return this.canPlace() || this.state.isDraggingObject;
  }

  maxFootprint(): number {
    return this.budget.ceiling;
  }

  getProgressPercentFull(): number {
    return 100 * clamp(this.state.gltfFootprint / (this.maxFootprint() || 1), 0, 1);
  }

  private createDragPlacer(): DragFromUIPlacer {
    const { api, preview } = this;
    const isEffect = () => GLTFCatalogs.VFX.includes(this.previewEntry);
    return new DragFromUIPlacer(this, preview, new GLTFDragManager(api, preview, isEffect), {
      onDragMaybe: () => api.viewUtils.disableControls(),
      onDragBegin: () => {
        this.isHandOverDue = true;
        this.setState({ isDraggingObject: true });
      },
      // On a slow device a whole drag can pass between two frames.
      onDragContinue: this.handOverIfDue,
      onDragEnd: () => {
        // A flick can end before the frame that would make the copy.
        this.isHandOverDue = false;
        api.viewUtils.enableControls();
        this.setState({ isDraggingObject: false });
        this.placer.setEnabled(this.isActive() && this.canPlace());
      },
      onPlace: this._onPlace,
    });
  }

  private isActive(): boolean {
    return this.isFocused && this.mode === ExtensionModes.Edit;
  }

  private _updatePlacerEnabled(): void {
    if (!this.isActive() && this.placer instanceof DragFromUIPlacer) this.placer.cancelDrag();
    this.placer.setEnabled(this.isActive() && this.isPlacingAllowed());
  }

  private readonly handOverIfDue = (): void => {
    if (!this.isHandOverDue) return;
    this.isHandOverDue = false;
    // The model has the scale of its entry already: with both, snow would be a speck in AR.
    this.placer.setEntity(this.preview, { ...this.previewEntry, scale: 1 });
  };

  private readonly recountIfChanged = (): void => {
    const delta = this.api.scene.delta();
    const added = delta.getNewComponentsOfType(GLTFPlacerComponent);
    if (added.size > 0 || delta.getDeletedComponentsOfType(GLTFPlacerComponent).size > 0) {
      this._updateGLTFBudget();
    }
  };

  private _updateGLTFBudget(): void {
    this.setState({ gltfFootprint: this.budget.footprintOf(this.api.scene) });
    this._updatePlacerEnabled();
  }

  private readonly _onPlace = (placed: Entity): void => {
    const focus = { extensionName: GLTF_PLACER_NAME, mode: ExtensionFocusFilters.Edit };
    placed.attachSynced(new ExtensionFocusComponent(focus)).attachSynced(new GLTFPlacerComponent());
    this.api.space.makeRepublishable();
    this.setState({ isDraggingObject: false });
    this.api.selection.setSelection(placed);
    this.logEvent('gltfplacer_place', placed);

    const mixer = placed.tryGet(AnimationMixerComponent);
    if (!mixer) return;
    for (const [clip, isPlaying] of Object.entries(mixer.state().actions)) {
      if (!isPlaying) continue;
      mixer.stop(clip);
      mixer.play(clip, { delayTime: MAX_CLIP_OFFSET * Math.random() - mixer.time() });
    }
  };

  private readonly _resetRoom = (): void => {
    this.api.scene.forEachWithComponent(GLTFPlacerComponent, (entity) => entity.tryRemove());
    this._updateGLTFBudget();
  };

  /** Always re-renders the panel, whose delete button depends on the selection. */
  private readonly _onSelectedEntityChanged = (selected: Entity | null): void => {
    this.setState(selected?.has(GLTFPlacerComponent) ? { showPicker: false } : {});
  };

  private logEvent(name: string, entity: Entity): void {
    this.api.analytics.logEvent(name, { space: this.api.space.spaceID, objName: entity.name() });
  }
}
