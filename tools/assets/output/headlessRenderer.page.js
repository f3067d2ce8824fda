import {
  AnimationMixer,
  Box3,
  DirectionalLight,
  HemisphereLight,
  NeutralToneMapping,
  PerspectiveCamera,
  PMREMGenerator,
  Scene,
  Vector3,
  WebGLRenderer,
} from 'three';
import { RoomEnvironment } from 'three/addons/environments/RoomEnvironment.js';
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';

const FILL = 0.93;

const renderer = new WebGLRenderer({ alpha: true, antialias: true, preserveDrawingBuffer: true });
renderer.toneMapping = NeutralToneMapping;
const scene = new Scene();
scene.environment = new PMREMGenerator(renderer).fromScene(new RoomEnvironment(), 0.04, 0.1, 100, {
  size: 64,
}).texture;
scene.environmentIntensity = 0.45;
const sun = new DirectionalLight(0xfff4e6, 1.7);
sun.position.set(-2, 5, 5);
// The rim light separates dark models from the black buttons that show them.
const rim = new DirectionalLight(0xdfe8ff, 1.3);
rim.position.set(4, 3, -4);
// Gives faces turned towards the camera, metal above all, a sheen.
const fill = new DirectionalLight(0xffffff, 0.18);
fill.position.set(-1.5, 0.5, 5);
scene.add(sun, rim, fill, new HemisphereLight(0xffffff, 0xb0a090, 0.55));

/** Returns a camera that looks from a direction and is cropped tightly around the object. */
function frame(object, azimuth, elevation) {
  const box = new Box3().setFromObject(object, true);
  const distance = box.getSize(new Vector3()).length() * 2.2;
  const camera = new PerspectiveCamera(30, 1, distance / 4, distance * 2);
  const centre = box.getCenter(new Vector3());
  camera.position
    .setFromSphericalCoords(distance, ((90 - elevation) * Math.PI) / 180, (azimuth * Math.PI) / 180)
    .add(centre);
  camera.lookAt(centre);
  camera.updateMatrixWorld();
  const seen = new Box3();
  const point = new Vector3();
  object.traverse((mesh) => {
    for (let i = 0; mesh.isMesh && i < mesh.geometry.attributes.position.count; i++) {
      seen.expandByPoint(mesh.localToWorld(mesh.getVertexPosition(i, point)).project(camera));
    }
  });
  const side = Math.max(seen.max.x - seen.min.x, seen.max.y - seen.min.y) / FILL;
  const middle = seen.getCenter(point);
  camera.setViewOffset(2, 2, 1 + middle.x - side / 2, 1 - middle.y - side / 2, side, side);
  return camera;
}

window.renderModel = async ({ text, buffer, size, azimuth, elevation, time }) => {
  const json = JSON.parse(text);
  json.buffers[0].uri = `data:application/octet-stream;base64,${buffer}`;
  const { scene: object, animations } = await new GLTFLoader().parseAsync(JSON.stringify(json), '');
  if (time && animations[0]) {
    const mixer = new AnimationMixer(object);
    mixer.clipAction(animations[0]).play();
    mixer.setTime(time * animations[0].duration);
  }
  scene.add(object);
  renderer.setSize(size, size);
  renderer.render(scene, frame(object, azimuth, elevation));
  scene.remove(object);
  return renderer.domElement.toDataURL('image/png').split(',')[1];
};
