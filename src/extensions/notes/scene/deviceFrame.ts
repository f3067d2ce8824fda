import { Matrix4, type Scene, type Transform, type TransformComponent } from '#/runtime';

const deviceMatrix = new Matrix4();
const poseMatrix = new Matrix4();

/** The coordinate system in which AR reports cameras, rays and hits. In the remote view it is the identity. */
export function getDeviceFrame(scene: Scene): TransformComponent | null {
  return scene.getMainCamera().transform().getParent();
}

/** Returns the matrix from device to scene coordinates. It is reused by the next call. */
export function getDeviceToScene(scene: Scene): Matrix4 {
  return getDeviceFrame(scene)?.getWorldMatrix(deviceMatrix) ?? deviceMatrix.identity();
}

/** Converts a pose from device to scene coordinates, in place. */
export function toScenePose(scene: Scene, pose: Transform): Transform {
  return pose.setMatrix(pose.getMatrix(poseMatrix).premultiply(getDeviceToScene(scene)));
}
