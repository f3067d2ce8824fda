export { OrbitalCameraControlConstants } from '../OrbitalCameraControlConstants';
export { DummyCameraController } from './DummyCameraController';
export { LinearOrbitalInterpolater } from './LinearOrbitalInterpolater';
export { OrbitalCameraController } from './OrbitalCameraController';
export { OrbitalController } from './OrbitalController';
export { OrbitalTransform } from './OrbitalTransform';
