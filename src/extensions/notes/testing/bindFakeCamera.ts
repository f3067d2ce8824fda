import { Transform, type ViewUtils } from '#/runtime';

/** Gives unbound view utilities a camera. Returns its live pose. */
export function bindFakeCamera(viewUtils: ViewUtils): Transform {
  const pose = new Transform();
  viewUtils.getPosition = (out) => out.copy(pose.position);
  viewUtils.getQuaternion = (out) => out.copy(pose.quaternion);
  viewUtils.setPosition = (position) => void pose.position.copy(position);
  viewUtils.setQuaternion = (quaternion) => void pose.quaternion.copy(quaternion);
  return pose;
}
