/*
 * Renders a 3D place in a browser page and hands its pictures back as base64 JPEG text. `enter`
 * fills the one shared scene and `size` sets the canvases; `photo` and `frame` rely on both. For a
 * picture, the WebGL canvas is rendered and copied to the 2D canvas `film`, where exposures are
 * blended and the lens effects painted, and `film` is what gets encoded.
 */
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

const FADE = 0.6;
const scene = new Scene();
const camera = new PerspectiveCamera(62, 1, 0.05, 400);
const glass = document.createElement('canvas');
const film = document.createElement('canvas');
const ink = film.getContext('2d');
const haze = document.createElement('canvas');
const breath = haze.getContext('2d');
const renderer = new WebGLRenderer({ canvas: glass, antialias: true, preserveDrawingBuffer: true });

/** Loads a place and its sky; `level` picks the mesh. */
window.enter = async (level = 0) => {
  const model = await new GLTFLoader().loadAsync(`lod-${level}.gltf`);
  model.scene.traverse((item) => {
    if (item.material?.map) item.material.map.anisotropy = 4;
  });
  const sky = await new TextureLoader().loadAsync('sky.jpg');
  sky.colorSpace = SRGBColorSpace;
  // The camera stands inside the sphere, hence the back side; a radius of 200 stays within the
  // camera's far limit of 400.
  const dome = new Mesh(new SphereGeometry(200, 48, 32), new MeshBasicMaterial({ map: sky, side: BackSide }));
  scene.add(model.scene, dome);
};

window.size = (width, height, scale = 1) => {
  // `scale` enlarges only the WebGL canvas; `take` shrinks the result to the film's size, which
  // smooths edges.
  renderer.setSize(width * scale, height * scale, false);
  film.width = width;
  film.height = height;
  haze.width = Math.round(width / 8);
  haze.height = Math.round(height / 8);
  // This takes effect when `take` updates the projection matrix.
  camera.aspect = width / height;
};

const take = (position, target, lens, alpha) => {
  camera.fov = lens;
  camera.updateProjectionMatrix();
  camera.position.copy(position);
  camera.lookAt(target);
  renderer.render(scene, camera);
  ink.globalAlpha = alpha;
  ink.drawImage(glass, 0, 0, film.width, film.height);
  ink.globalAlpha = 1;
};

/** The light of a lens: bright parts bleed a little, the corners fall off. */
const develop = (mood) => {
  const { width, height } = film;
  breath.filter = 'brightness(0.9) contrast(2.2) blur(3px)';
  // At 540 by 960 the haze is 68 by 120, so stretching it back softens the glow further.
  breath.drawImage(film, 0, 0, haze.width, haze.height);
  ink.globalCompositeOperation = 'screen';
  ink.globalAlpha = 0.16;
  ink.drawImage(haze, 0, 0, width, height);
  ink.globalAlpha = 1;
  if (mood?.tint) {
    ink.globalCompositeOperation = 'soft-light';
    ink.fillStyle = mood.tint;
    ink.fillRect(0, 0, width, height);
  }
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
  film.toDataURL('image/jpeg', quality).slice('data:image/jpeg;base64,'.length);

/** One picture from a fixed point. */
window.photo = ({ position, target, lens = 62, plain = false }) => {
  take(new Vector3(...position), new Vector3(...target), lens, 1);
  if (!plain) develop();
  return print(0.82);
};

/** The picture of a camera move at `time` seconds; the last moments are blended into the first. */
window.frame = (shot, time, quality) => {
  const seconds = shot.seconds ?? 6.5;
  const curve = (points) =>
    new CatmullRomCurve3(
      points.map((point) => new Vector3(...point)),
      Boolean(shot.ring),
      'centripetal',
    );
  const [way, gaze] = [curve(shot.path), curve(shot.look)];
  const at = (moment, alpha) => {
    // An open move starts FADE seconds into its path. With 6.5 seconds, time 0 gives 0.6 / 7.1 =
    // 0.085 and the end gives 1.
    const t = shot.ring ? (moment / seconds) % 1 : (moment + FADE) / (seconds + FADE);
    take(way.getPointAt(t), gaze.getPoint(t), shot.lens ?? 62, alpha);
  };
  // The filter acts on the copies made in `take` and is reset before `develop`, so glow and shade
  // stay unfiltered.
  ink.filter = shot.mood?.filter ?? 'none';
  at(time, 1);
  const left = seconds - time;
  // With 0.3 seconds left, the view at moment -0.3 is laid over at half strength. Near the end
  // that moment nears 0 and the strength 1, so the film meets its first picture.
  if (!shot.ring && left < FADE) at(time - seconds, 1 - left / FADE);
  ink.filter = 'none';
  develop(shot.mood);
  return print(quality);
};

renderer.outputColorSpace = SRGBColorSpace;
