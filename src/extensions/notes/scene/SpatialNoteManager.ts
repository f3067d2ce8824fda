import { ExtensionFocusComponent, ExtensionFocusFilters } from '#/editor/contract/ExtensionFocusComponent';
import { ManipulationExcluderComponent } from '#/editor/contract/ManipulationExcluderComponent';
import { setVisible } from '#/editor/setVisible';
import { SphereProxyGeometryComponent } from '#/host/casting/SphereProxyGeometryComponent';
import {
  type Entity,
  GLTFModelComponent,
  MaterialComponent,
  type Scene,
  Transform,
  TransformComponent,
  type ViewMode,
  ViewModes,
  VisibleComponent,
} from '#/runtime';
import { NOTES_EXTENSION_NAME, NotesConstants } from '../NotesConstants';
import type { ClientNote } from '../store/ClientNote';
import type { NoteManager } from '../store/NoteManager';
import { BillboardComponent } from './BillboardComponent';
import {
  createNoteMaterialComponent,
  createNoteVisualization,
  GLTF_EDIT,
  GLTF_SELECTED,
  GLTF_SELECTED_SCENE_KIT,
  GLTF_UNSELECTED,
  GLTF_UNSELECTED_SCENE_KIT,
} from './noteVisuals';
import { SpatialNoteComponent } from './SpatialNoteComponent';

const { GRAY_NOTE_COLOR, NOTE_PROXY_GEOMETRY_RADIUS, WHITE_NOTE_COLOR } = NotesConstants;

/** Keeps one marker in the scene for each note of the store. Markers are local: never synchronized or saved. */
export class SpatialNoteManager {
  private readonly markers = new Map<string, Entity>();
  private readonly isAR: boolean;
  private readonly pose = new Transform();
  private selected: Entity | null = null;
  private isEdited = false;
  private selectedVisualization: Entity | null = null;
  private editVisualization: Entity | null = null;

  constructor(
    store: NoteManager,
    private readonly scene: Scene,
    viewMode: ViewMode,
  ) {
    this.isAR = viewMode === ViewModes.AR;
    store.onNoteRemovedSuccess(({ id }) => this.removeNoteEntity(id));
    store.onNoteAddedSuccess(this.onAdded);
    store.onCurrentNoteChanged(this.onChanged);
    store.onNoteUpdatedSuccess(this.onUpdated);
  }

  createNoteEntity({ id, title, location }: ClientNote): Entity {
    const marker = this.scene
      .createEntity({ name: `Note - ${title}` })
      .attach(new SphereProxyGeometryComponent({ radius: NOTE_PROXY_GEOMETRY_RADIUS }))
      .attach(new SpatialNoteComponent({ id }))
      .attach(new ManipulationExcluderComponent())
      .attach(new TransformComponent({ transform: Transform.fromPosition(location.position) }))
      .attach(new GLTFModelComponent({ uri: this.isAR ? GLTF_UNSELECTED_SCENE_KIT : GLTF_UNSELECTED }))
      .attach(new BillboardComponent())
      .attach(new VisibleComponent())
      .attach(
        new ExtensionFocusComponent({ extensionName: NOTES_EXTENSION_NAME, mode: ExtensionFocusFilters.All }),
      )
      .attach(createNoteMaterialComponent());
    this.markers.set(id, marker);
    this.tint(marker);
    return marker;
  }

  removeNoteEntity(noteID: string): void {
    this.markers.get(noteID)?.tryRemove();
    this.markers.delete(noteID);
    this.deselectIfGone();
  }

  loadEditedVisualization(): void {
    this.editVisualization ??= createNoteVisualization(
      'Note Visualization - Edit',
      this.scene,
      GLTF_EDIT,
      true,
    ).attach(createNoteMaterialComponent());
  }

  /** Shows the selected marker's edit image while its note has unsaved edits. */
  update(isEdited: boolean): void {
    if (isEdited === this.isEdited) return;
    this.isEdited = isEdited;
    this.showSelection();
  }

  private readonly onAdded = (note: ClientNote): void => {
    this.selectedVisualization ??= createNoteVisualization(
      'Note Visualization - Selected',
      this.scene,
      this.isAR ? GLTF_SELECTED_SCENE_KIT : GLTF_SELECTED,
      true,
    );
    if (!this.markerOf(note)) this.createNoteEntity(note);
  };

  private readonly onChanged = (note: ClientNote | undefined): void => {
    const marker = note ? this.markerOf(note) : null;
    if (marker || !note) this.select(marker);
  };

  private readonly onUpdated = (note: ClientNote): void => {
    this.deselectIfGone();
    this.markerOf(note)?.transform().setPosition(note.location.position);
    this.showSelection();
  };

  private markerOf({ id }: ClientNote): Entity | null {
    const marker = this.markers.get(id);
    return marker?.has(SpatialNoteComponent) ? marker : null;
  }

  /** A removed entity has no components. */
  private deselectIfGone(): void {
    if (this.selected && !this.selected.has(SpatialNoteComponent)) this.select(null);
  }

  private select(marker: Entity | null): void {
    setVisible(this.selected, true);
    setVisible(marker, false);
    this.selected = marker;
    for (const each of this.markers.values()) this.tint(each);
    this.showSelection();
  }

  private tint(marker: Entity): void {
    const isGray = this.selected !== null && marker !== this.selected;
    marker.tryGet(MaterialComponent)?.setState({ baseColor: isGray ? GRAY_NOTE_COLOR : WHITE_NOTE_COLOR });
    marker.tryGet(BillboardComponent)?.setState({ isGrayedOutScale: isGray });
  }

  private showSelection(): void {
    const { selectedVisualization, editVisualization } = this;
    const pose = this.selected?.tryGet(TransformComponent)?.getWorldTransform(this.pose);
    const shown = pose && ((this.isEdited && editVisualization) || selectedVisualization);
    if (pose) shown?.transform().setTransform(pose);
    setVisible(selectedVisualization, shown === selectedVisualization);
    setVisible(editVisualization, shown === editVisualization);
  }
}
