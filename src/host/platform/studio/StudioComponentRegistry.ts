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

/** A class whose components have a state to begin with. */
interface StudioComponentClass {
  new (): Component;
  readonly className: string;
}

export interface StudioComponent {
  ctor: StudioComponentClass;
  /** The studio's own editor for the class. */
  builderUi: unknown;
}

/** What the studio may attach to entities, by class name. Other devices send these names, so only a map may know them. */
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

/** Looks classes up among those that a caller adds, then among the common ones. */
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
