import {
  BoxGeometry,
  BufferAttribute,
  BufferGeometry,
  ConeGeometry,
  CylinderGeometry,
  PlaneGeometry,
  RingGeometry,
  SphereGeometry,
  TorusGeometry,
} from 'three';
import type { RenderedComponent } from './componentNames';
import { arrayOf, numberOf, objectOf, type State, stringOf } from './states';

type Build = (state: State) => BufferGeometry;

/** Caps the segment counts that peers can send. */
const MAX_SEGMENTS = 256;

function count(value: unknown, fallback: number, min = 1): number {
  return Math.min(MAX_SEGMENTS, Math.max(min, Math.round(numberOf(value, fallback))));
}

const plane: Build = (s) =>
  new PlaneGeometry(
    numberOf(s.width, 1),
    numberOf(s.height, 1),
    count(s.widthSegments, 1),
    count(s.heightSegments, 1),
  );

const box: Build = (s) =>
  new BoxGeometry(
    numberOf(s.width, 1),
    numberOf(s.height, 1),
    numberOf(s.depth, 1),
    count(s.widthSegments, 1),
    count(s.heightSegments, 1),
    count(s.depthSegments, 1),
  );

const sphere: Build = (s) =>
  new SphereGeometry(numberOf(s.radius, 1), count(s.widthSegments, 6, 3), count(s.heightSegments, 8, 2));

const ring: Build = (s) =>
  new RingGeometry(
    numberOf(s.innerRadius, 0.5),
    numberOf(s.outerRadius, 1),
    count(s.outerSegments, 8, 3),
    count(s.innerSegments, 1),
  );

const torus: Build = (s) =>
  new TorusGeometry(
    numberOf(s.radius, 1),
    numberOf(s.tubeRadius, 0.4),
    count(s.radialSegments, 8, 3),
    count(s.tubularSegments, 6, 3),
  );

const cylinder: Build = (s) => {
  const radius = numberOf(s.radius, 1);
  return new CylinderGeometry(
    radius,
    radius,
    numberOf(s.height, 1),
    count(s.radialSegments, 8, 3),
    count(s.heightSegments, 1),
    s.openEnded === true,
  );
};

const cone: Build = (s) =>
  new ConeGeometry(
    numberOf(s.radius, 1),
    numberOf(s.height, 1),
    count(s.radialSegments, 8, 3),
    count(s.heightSegments, 1),
    s.openEnded === true,
  );

/** Reads a typed array, or its JSON form: {"0": 1, "1": 2, …}. */
function numbers(value: unknown): number[] {
  if (ArrayBuffer.isView(value)) return Array.from(value as unknown as ArrayLike<number>);
  const array = Array.isArray(value) ? arrayOf(value) : Object.values(objectOf(value));
  return array.map((entry) => numberOf(entry, 0));
}

const custom: Build = (s) => {
  const geometry = new BufferGeometry();
  const positions = numbers(s.vertices);
  const vertices = positions.length / 3;
  geometry.setAttribute('position', new BufferAttribute(new Float32Array(positions), 3));
  const uvs = numbers(s.uvs);
  if (uvs.length) geometry.setAttribute('uv', new BufferAttribute(new Float32Array(uvs), 2));
  const indices = numbers(s.indices);
  if (indices.length && indices.every((index) => index < vertices)) geometry.setIndex(indices);
  const normals = numbers(s.normals);
  if (normals.length) geometry.setAttribute('normal', new BufferAttribute(new Float32Array(normals), 3));
  else geometry.computeVertexNormals();
  return geometry;
};

const PROCEDURAL = new Map<string, Build>([
  ['PLANE', plane],
  ['BOX', box],
  ['SPHERE', sphere],
  ['RING', ring],
  ['TORUS', torus],
  ['CYLINDER', cylinder],
  ['CONE', cone],
]);

/** The builders of parametric geometries, by component class name. */
export const GEOMETRIES: ReadonlyMap<string, Build> = new Map<RenderedComponent, Build>([
  ['PlaneGeometryComponent', plane],
  ['BoxGeometryComponent', box],
  ['SphereGeometryComponent', sphere],
  ['RingGeometryComponent', ring],
  ['TorusGeometryComponent', torus],
  ['CylinderGeometryComponent', cylinder],
  ['ConeGeometryComponent', cone],
  ['CustomGeometryComponent', custom],
  [
    'ProceduralModelComponent',
    (s) => PROCEDURAL.get(stringOf(s.type))?.(objectOf(s.parameters)) ?? new BufferGeometry(),
  ],
]);
