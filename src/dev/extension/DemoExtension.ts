import { AtmosphericsCatalog, AtmosphericsManager } from '#/editor/atmospherics/AtmosphericsIndex';
import type { ExtensionAPI } from '#/editor/contract/ExtensionAPI';
import { ExtensionBase } from '#/editor/contract/ExtensionBase';
import { ExtensionFocusComponent, ExtensionFocusFilters } from '#/editor/contract/ExtensionFocusComponent';
import { ExtensionModes } from '#/editor/contract/ExtensionModes';
import { ManipulationExcluderComponent } from '#/editor/contract/ManipulationExcluderComponent';
import type { DragFromUIController } from '#/editor/placement/DragFromUIController';
import { DragFromUIDragManager } from '#/editor/placement/DragFromUIDragManager';
import { DragFromUIPlacer } from '#/editor/placement/DragFromUIPlacer';
import { SurfaceLollyPlacer } from '#/editor/placement/SurfaceLollyPlacer';
import { SurfacePointPlacer } from '#/editor/placement/SurfacePointPlacer';
import {
  BoxGeometryComponent,
  type Entity,
  MaterialComponent,
  Range,
  TransformComponent,
  ViewModes,
  VisibleComponent,
} from '#/runtime';

/** In metres. */
const BOX_SIZE = 0.5;

interface DemoState {
  isPlacingByTap: boolean;
  hasSelection: boolean;
}

/** Exercises the editor's kits with plain boxes. It is also the smallest complete example of an extension. */
export class DemoExtension extends ExtensionBase<DemoState> {
  override state = { isPlacingByTap: false, hasSelection: false };
  boxButton!: DragFromUIController;
  private dragPlacer!: DragFromUIPlacer;
  private tapPlacer!: SurfaceLollyPlacer | SurfacePointPlacer;
  private preview!: Entity;

  override mount(api: ExtensionAPI): void {
    super.mount(api);
    const parent = api.scene.getEntityIDForCoordinateSystem(api.ar.localCoordinateSystem());
    const preview = api.scene
      .createEntity({ name: 'Demo box' })
      .attach(new TransformComponent({ parent }))
      .attach(new VisibleComponent({ visible: false }))
      .attach(BoxGeometryComponent.createCube(BOX_SIZE))
      .attach(MaterialComponent.create(0x4da3ff, 0.5, 0))
      .attach(new ExtensionFocusComponent({ extensionName: 'demo', mode: ExtensionFocusFilters.Edit }))
      .attach(new ManipulationExcluderComponent());
    this.preview = preview;

    const dragManager = new DragFromUIDragManager(api, null, {
      landingPointEnable: true,
      landingPointScale: 0.3,
      onMeshPushDistance: BOX_SIZE / 2,
    });
    this.dragPlacer = new DragFromUIPlacer(this, preview, dragManager, { onPlace: this.onPlace });
    this.boxButton = this.dragPlacer.getOrCreate('box', {
      onDragBegin: () => this.dragPlacer.setEntity(preview),
    });

    const scales = new Range(0.2, 1);
    this.tapPlacer =
      api.viewMode() === ViewModes.AR
        ? new SurfaceLollyPlacer(api, preview, scales, this.onPlace)
        : new SurfacePointPlacer(api, preview, scales, api.raycaster, this.onPlace);
    this.tapPlacer.setEntity(preview, { behavior: ['FLOOR_ALIGN'], defaultOffset: BOX_SIZE / 2 });
    api.selection.onSelectionChanged((entity) => this.setState({ hasSelection: entity !== null }));
  }

  override unmount(): void {
    this.dragPlacer.unmount();
    this.preview.tryRemove();
    super.unmount();
  }

  override onEnterFocus(): void {
    // As the only extension, it is focused when the editor opens in View.
    this.dragPlacer.setEnabled(this.mode === ExtensionModes.Edit);
  }

  override onExitFocus(): void {
    this.dragPlacer.setEnabled(false);
    this.setPlacingByTap(false);
    this.setState({ hasSelection: false });
  }

  setPlacingByTap(isPlacingByTap: boolean): void {
    this.tapPlacer.setEnabled(isPlacingByTap);
    this.setState({ isPlacingByTap });
  }

  async showNextAtmosphere(): Promise<void> {
    const { scene, space } = this.api;
    const skyUrl = await space.getDefaultSkyTextureURL();
    const index = AtmosphericsCatalog.indexOf(AtmosphericsManager.GetCurrentAtmosphere(scene));
    const key = AtmosphericsCatalog[index + 1]?.key ?? 'default';
    AtmosphericsManager.SetCurrent(scene, skyUrl, key);
    AtmosphericsManager.SetVisible(scene, true, key);
    space.setAtmospherics(key);
    space.makeRepublishable();
  }

  private readonly onPlace = (): void => {
    this.setPlacingByTap(false);
    this.api.space.makeRepublishable();
  };
}
