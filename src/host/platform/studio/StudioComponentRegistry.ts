import {
  AudioComponent,
  BoxGeometryComponent,
  CameraComponent,
  type Component,
  GLTFModelComponent,
  InstancedGeometryComponent,
  MaterialComponent,
  PLYMeshModelComponent,
  PositionalAudioComponent,
  SphereGeometryComponent,
  TextGeometryComponent,
  TransformComponent,
  VisibleComponent,
} from '#/runtime';

/** A component class with an initial state. */
interface StudioComponentClass {
  new (): Component;
  readonly className: string;
}

export interface StudioComponent {
  ctor: StudioComponentClass;
  /** The scene editor's UI for the class. */
  builderUi: unknown;
}

/** The classes that the scene editor may attach, by name. The names come from peers, so this must be a Map. @public */
export const StudioComponentRegistry = new Map<string, StudioComponent>();

export function addStudioComponent(ctor: StudioComponentClass): void {
  StudioComponentRegistry.set(ctor.className, { ctor, builderUi: null });
}

for (const ctor of [
  BoxGeometryComponent,
  SphereGeometryComponent,
  MaterialComponent,
  TransformComponent,
  GLTFModelComponent,
  CameraComponent,
  TextGeometryComponent,
  InstancedGeometryComponent,
  AudioComponent,
  PositionalAudioComponent,
  PLYMeshModelComponent,
  VisibleComponent,
]) {
  addStudioComponent(ctor);
}

function find(extra: readonly StudioComponent[], className: string): StudioComponent | undefined {
  return extra.find(({ ctor }) => ctor.className === className) ?? StudioComponentRegistry.get(className);
}

/** Looks up a class in `extra`, then in the shared registry. */
export const StudioComponentLookup = {
  getComponent: (extra: readonly StudioComponent[], className: string) =>
    find(extra, className)?.ctor ?? null,
  getUIComponent: (extra: readonly StudioComponent[], className: string) =>
    find(extra, className)?.builderUi ?? null,
  getComponentNames: (extra: readonly StudioComponent[]) => [
    ...StudioComponentRegistry.keys(),
    ...extra.map(({ ctor }) => ctor.className),
  ],
};
