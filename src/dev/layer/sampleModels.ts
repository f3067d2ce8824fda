/*
 * Models three small objects in three.js and exports each as a glTF data URL, so that they can be
 * loaded like files without being stored. Sizes and names matter to the users of the models: the
 * scene positions them by height, plays the clip by name and bends the tube along its x axis.
 */
import {
  AnimationClip,
  CylinderGeometry,
  Group,
  LatheGeometry,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  SphereGeometry,
  TorusGeometry,
  Vector2,
  VectorKeyframeTrack,
} from 'three';
import { GLTFExporter } from 'three/addons/exporters/GLTFExporter.js';

async function toDataUrl(object: Object3D, animations: AnimationClip[] = []): Promise<string> {
  const gltf = await new GLTFExporter().parseAsync(object, { animations });
  // Without the binary option the exporter yields a JSON object. Encoding is needed because
  // characters such as # and % have a meaning of their own in a URL.
  return `data:model/gltf+json,${encodeURIComponent(JSON.stringify(gltf))}`;
}

function createMesh(
  geometry: Mesh['geometry'],
  color: number,
  y: number,
  roughness = 0.5,
  metalness = 0,
): Mesh {
  const mesh = new Mesh(geometry, new MeshStandardMaterial({ color, roughness, metalness }));
  mesh.position.y = y;
  return mesh;
}

function lamp(): Object3D {
  // The profile widens from radius 0.09 at height 0.24 to 0.2 at height 0, and the lathe turns it
  // into an open shade.
  const shade = [0.09, 0.12, 0.17, 0.2].map((radius, i) => new Vector2(radius, 0.24 - i * 0.08));
  const light = createMesh(new SphereGeometry(0.07, 24, 16), 0xffe2a8, 1.36);
  (light.material as MeshStandardMaterial).emissive.set(0xffc465);
  const cover = createMesh(new LatheGeometry(shade, 40), 0xf4ead9, 1.32, 0.9);
  // The value 2 is DoubleSide in three.js; without it the inside of the shade would not be drawn.
  (cover.material as MeshStandardMaterial).side = 2;
  return new Group().add(
    createMesh(new CylinderGeometry(0.16, 0.18, 0.03, 40), 0x3b3b40, 0.015, 0.35, 0.8),
    createMesh(new CylinderGeometry(0.012, 0.012, 1.36, 16), 0xc9a15a, 0.7, 0.25, 1),
    cover,
    light,
  );
}

function spinner(): Group {
  const body = createMesh(new TorusGeometry(0.16, 0.05, 24, 60), 0x6c5ce7, 0, 0.2, 0.1);
  // The animation track finds the mesh by this name.
  body.name = 'body';
  return new Group().add(body);
}

/** URLs of demo models that are generated on demand. */
export async function sampleModels() {
  // The ring's outer radius is 0.16 + 0.05 = 0.21, so at that height it just touches the floor. It
  // rises to 0.55 at half a second and ends where it began, so a repeat has no jump.
  const jump = new VectorKeyframeTrack('body.position', [0, 0.5, 1], [0, 0.21, 0, 0, 0.55, 0, 0, 0.21, 0]);
  // The cylinder is built along y and centred, then turned and moved to run from x = 0 to x = 1,
  // since the stroke shader reads x as the position along a segment. The four length divisions
  // give it vertices to bend at.
  const tube = new CylinderGeometry(1, 1, 1, 12, 4, true).rotateZ(-Math.PI / 2).translate(0.5, 0, 0);
  const [lampUri, spinnerUri, tubeUri] = await Promise.all([
    toDataUrl(lamp()),
    toDataUrl(spinner(), [new AnimationClip('Jump', 1, [jump])]),
    toDataUrl(new Mesh(tube, new MeshStandardMaterial())),
  ]);
  return { lamp: lampUri, spinner: spinnerUri, tube: tubeUri };
}
