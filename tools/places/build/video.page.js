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
const glCanvas = document.createElement('canvas');
const frame = document.createElement('canvas');
const context = frame.getContext('2d');
const bloomCanvas = document.createElement('canvas');
const bloomContext = bloomCanvas.getContext('2d');
const renderer = new WebGLRenderer({ canvas: glCanvas, antialias: true, preserveDrawingBuffer: true });

/** Loads a place and its sky. */
window.loadPlace = async () => {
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
  bloomCanvas.width = Math.round(width / 8);
  bloomCanvas.height = Math.round(height / 8);
  camera.aspect = width / height;
  camera.updateProjectionMatrix();
};

const renderView = (position, target, alpha) => {
  camera.position.copy(position);
  camera.lookAt(target);
  renderer.render(scene, camera);
  context.globalAlpha = alpha;
  context.drawImage(glCanvas, 0, 0, frame.width, frame.height);
  context.globalAlpha = 1;
};

/** Lens effects: a little bloom, and a vignette. */
const postProcess = () => {
  const { width, height } = frame;
  bloomContext.filter = 'brightness(0.9) contrast(2.2) blur(3px)';
  bloomContext.drawImage(frame, 0, 0, bloomCanvas.width, bloomCanvas.height);
  context.globalCompositeOperation = 'screen';
  context.globalAlpha = 0.16;
  context.drawImage(bloomCanvas, 0, 0, width, height);
  context.globalAlpha = 1;
  context.globalCompositeOperation = 'multiply';
  const vignette = context.createRadialGradient(
    width / 2,
    height / 2,
    height * 0.3,
    width / 2,
    height / 2,
    height * 0.68,
  );
  vignette.addColorStop(0, '#fff');
  vignette.addColorStop(1, '#b9b2ae');
  context.fillStyle = vignette;
  context.fillRect(0, 0, width, height);
  context.globalCompositeOperation = 'source-over';
};

const toJpegBase64 = (quality = 0.94) =>
  frame.toDataURL('image/jpeg', quality).slice('data:image/jpeg;base64,'.length);

/** Renders one image from a fixed camera. */
window.photo = ({ position, target }) => {
  renderView(new Vector3(...position), new Vector3(...target), 1);
  postProcess();
  return toJpegBase64(0.82);
};

/** Renders the frame at `time` of a camera move that lasts `seconds`. */
window.frame = ({ path, targets, filter = 'none' }, seconds, time, quality) => {
  const curve = (points) =>
    new CatmullRomCurve3(
      points.map((point) => new Vector3(...point)),
      false,
      'centripetal',
    );
  const [positionCurve, targetCurve] = [curve(path), curve(targets)];
  const at = (moment, alpha) => {
    const t = (moment + FADE) / (seconds + FADE);
    renderView(positionCurve.getPointAt(t), targetCurve.getPoint(t), alpha);
  };
  context.filter = filter;
  at(time, 1);
  const remaining = seconds - time;
  if (remaining < FADE) at(time - seconds, 1 - remaining / FADE);
  context.filter = 'none';
  postProcess();
  return toJpegBase64(quality);
};

renderer.outputColorSpace = SRGBColorSpace;
