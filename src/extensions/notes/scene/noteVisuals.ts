import {
  type Entity,
  GLTFModelComponent,
  MaterialComponent,
  type Scene,
  TransformComponent,
  VisibleComponent,
} from '#/runtime';
import { NotesConstants, S3_BUCKET } from '../NotesConstants';
import { BillboardComponent } from './BillboardComponent';

const MODELS = `${S3_BUCKET}/models`;

// The AR view loads files; the remote view has these two models in the editor's asset library.
export const GLTF_UNSELECTED_SCENE_KIT = `${MODELS}/spatialTarget/spatialTarget.gltf`;
export const GLTF_SELECTED_SCENE_KIT = `${MODELS}/spatialTargetSelectRebranded/spatialTarget_Select.gltf`;
export const GLTF_UNSELECTED = 'spatialTargetUnSelected';
export const GLTF_SELECTED = 'spatialTargetSelected';

export const GLTF_EDIT = `${MODELS}/spatialTargetEdit/spatialTarget_Edit.gltf`;
export const GLTF_DRAGGING = `${MODELS}/spatialTargetDragged/spatialTarget_Drag.gltf`;

export function createNoteMaterialComponent(): MaterialComponent {
  return new MaterialComponent({
    type: 'UNLIT',
    alphaMode: 'BLEND',
    doubleSided: true,
    baseColor: NotesConstants.WHITE_NOTE_COLOR,
  });
}

/** Creates a hidden entity that is shown in place of a marker. */
export function createNoteVisualization(
  name: string,
  scene: Scene,
  uri: string,
  isBillboard: boolean,
): Entity {
  const entity = scene
    .createEntity({ name })
    .attach(new TransformComponent())
    .attach(new GLTFModelComponent({ uri }))
    .attach(new VisibleComponent({ visible: false }));
  return isBillboard ? entity.attach(new BillboardComponent()) : entity;
}
