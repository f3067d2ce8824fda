// The physics binding. No other folder imports the engine.

export * from './CannonComponent';
export { CannonControllerModule, DEFAULT_GRAVITY, type PhysicsOptions } from './CannonControllerModule';
export { CannonWorldComponent } from './CannonWorldComponent';
export { ContactMaterial } from './ContactMaterial';
export { type BodyShape, BodyTypes, Box, Plane, Sphere, Vec3 } from './engineTypes';
export * from './KineticComponent';
export { createWorld, updateWorld } from './world';
