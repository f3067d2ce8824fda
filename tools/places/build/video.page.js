import {
  BackSide,
  CatmullRomCurve3,
  Mesh,
  MeshBasicMaterial,
  PerspectiveCamera,
  Scene,
  SphereGeometry,
  SRGBColorSpace,
  TextureLoader,
  Vector3,
  WebGLRenderer,
} from 'three';
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';

/** The duration of the crossfade from the end of a camera move to its start, in seconds. */
const FADE = 0.6;
const scene = new Scene();
const camera = new PerspectiveCamera(62, 1, 0.05, 400);
const glass = document.createElement('canvas');
const frame = document.createElement('canvas');
const ink = frame.getContext('2d');
const haze = document.createElement('canvas');
const breath = haze.getContext('2d');
const renderer = new WebGLRenderer({ canvas: glass, antialias: true, preserveDrawingBuffer: true });

/** Loads a place and its sky. */
window.enter = async () => {
  const model = await new GLTFLoader().loadAsync('lod-0.gltf');
  model.scene.traverse((item) => {
    if (item.material?.map) item.material.map.anisotropy = 4;
  });
  const sky = await new TextureLoader().loadAsync('sky.jpg');
  sky.colorSpace = SRGBColorSpace;
  const dome = new Mesh(new SphereGeometry(200, 48, 32), new MeshBasicMaterial({ map: sky, side: BackSide }));
  scene.add(model.scene, dome);
};

window.size = (width, height) => {
  renderer.setSize(width, height, false);
  frame.width = width;
  frame.height = height;
  haze.width = Math.round(width / 8);
  haze.height = Math.round(height / 8);
  camera.aspect = width / height;
  camera.updateProjectionMatrix();
};

const take = (position, target, alpha) => {
  camera.position.copy(position);
  camera.lookAt(target);
  renderer.render(scene, camera);
  ink.globalAlpha = alpha;
  ink.drawImage(glass, 0, 0, frame.width, frame.height);
  ink.globalAlpha = 1;
};

/** Lens effects: a little bloom, and a vignette. */
const develop = () => {
  const { width, height } = frame;
  breath.filter = 'brightness(0.9) contrast(2.2) blur(3px)';
  breath.drawImage(frame, 0, 0, haze.width, haze.height);
  ink.globalCompositeOperation = 'screen';
  ink.globalAlpha = 0.16;
  ink.drawImage(haze, 0, 0, width, height);
  ink.globalAlpha = 1;
  ink.globalCompositeOperation = 'multiply';
  const shade = ink.createRadialGradient(
    width / 2,
    height / 2,
    height * 0.3,
    width / 2,
    height / 2,
    height * 0.68,
  );
  shade.addColorStop(0, '#fff');
  shade.addColorStop(1, '#b9b2ae');
  ink.fillStyle = shade;
  ink.fillRect(0, 0, width, height);
  ink.globalCompositeOperation = 'source-over';
};

const print = (quality = 0.94) =>
  frame.toDataURL('image/jpeg', quality).slice('data:image/jpeg;base64,'.length);

/** Renders one image from a fixed camera. */
window.photo = ({ position, target }) => {
  take(new Vector3(...position), new Vector3(...target), 1);
  develop();
  return print(0.82);
};

/** Renders the frame at `time` of a camera move that lasts `seconds`. */
window.frame = ({ path, look, filter = 'none' }, seconds, time, quality) => {
  const curve = (points) =>
    new CatmullRomCurve3(
      points.map((point) => new Vector3(...point)),
      false,
      'centripetal',
    );
  const [way, gaze] = [curve(path), curve(look)];
  const at = (moment, alpha) => {
    const t = (moment + FADE) / (seconds + FADE);
    take(way.getPointAt(t), gaze.getPoint(t), alpha);
  };
  ink.filter = filter;
  at(time, 1);
  const left = seconds - time;
  if (left < FADE) at(time - seconds, 1 - left / FADE);
  ink.filter = 'none';
  develop();
  return print(quality);
};

renderer.outputColorSpace = SRGBColorSpace;
