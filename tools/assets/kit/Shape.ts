import {
  Box3,
  BufferAttribute,
  type BufferGeometry,
  Color,
  Matrix4,
  Quaternion,
  Vector2,
  Vector3,
} from 'three';
import { mergeGeometries, mergeVertices } from 'three/addons/utils/BufferGeometryUtils.js';
import { radians, times, type V3 } from './math';
import type { Paint } from './palette';

/** The materials of a model. `leaf` is matt and double-sided; `glow` and `haze` are unlit. */
export type Finish = 'gloss' | 'matt' | 'metal' | 'leaf' | 'glass' | 'glow' | 'haze';

export interface Piece {
  /** Indexed, with position, normal, uv and RGBA color. */
  geometry: BufferGeometry;
  finish: Finish;
  /** Morph targets: the same vertices in other positions. */
  targets: BufferGeometry[];
}

type Painter = (position: Vector3, normal: Vector3, uv: Vector2) => Paint;

const UP = new Vector3(0, 1, 0);

/** Painted geometry. Immutable: every operation returns a new shape. */
export class Shape {
  constructor(readonly pieces: Piece[]) {}

  /** Wraps a geometry as a white, glossy shape. */
  static of(source: BufferGeometry): Shape {
    const geometry = source.index ? source : mergeVertices(source, 1e-5);
    const { count } = geometry.getAttribute('position');
    geometry.clearGroups();
    if (!geometry.hasAttribute('normal')) smoothNormals(geometry);
    if (!geometry.hasAttribute('uv'))
      geometry.setAttribute('uv', new BufferAttribute(new Float32Array(count * 2), 2));
    geometry.setAttribute('color', new BufferAttribute(new Float32Array(count * 4).fill(1), 4));
    return new Shape([{ geometry, finish: 'gloss', targets: [] }]);
  }

  get bounds(): Box3 {
    const box = new Box3();
    for (const { geometry } of this.pieces) {
      box.union(new Box3().setFromBufferAttribute(geometry.getAttribute('position') as BufferAttribute));
    }
    return box;
  }

  /** The largest extent. */
  get size(): number {
    return Math.max(...this.bounds.getSize(new Vector3()).toArray());
  }

  merged(): BufferGeometry {
    return mergeGeometries(this.pieces.map((piece) => piece.geometry));
  }

  at(x: number, y: number, z = 0): Shape {
    return this.transform(new Matrix4().makeTranslation(x, y, z));
  }

  scale(x: number, y = x, z = x): Shape {
    return this.transform(new Matrix4().makeScale(x, y, z));
  }

  turnX(degrees: number): Shape {
    return this.transform(new Matrix4().makeRotationX(radians(degrees)));
  }

  turnY(degrees: number): Shape {
    return this.transform(new Matrix4().makeRotationY(radians(degrees)));
  }

  turnZ(degrees: number): Shape {
    return this.transform(new Matrix4().makeRotationZ(radians(degrees)));
  }

  /** Turns the shape's +Y axis towards a direction. */
  aim(direction: V3): Shape {
    const rotation = new Quaternion().setFromUnitVectors(UP, new Vector3(...direction).normalize());
    return this.transform(new Matrix4().makeRotationFromQuaternion(rotation));
  }

  /** The shape and its mirror image across x = 0. */
  pair(): Shape {
    return join(this, this.scale(-1, 1, 1));
  }

  /** The shape and a copy turned to face -Z. */
  bothSides(): Shape {
    return this.ring(2);
  }

  /** Copies spread evenly around an axis. */
  ring(count: number, axis: 'Y' | 'Z' = 'Y'): Shape {
    return join(times(count, (i) => this[`turn${axis}`]((360 * i) / count)));
  }

  /** Paints each vertex, and optionally sets the finish and the opacity. */
  paint(paint: Paint | Painter, finish?: Finish, alpha = 1): Shape {
    const color = new Color();
    const painted = this.edit((geometry) => {
      const colors = geometry.getAttribute('color');
      for (let i = 0; i < colors.count; i++) {
        color.set(typeof paint === 'function' ? paint(...vertexOf(geometry, i)) : paint);
        colors.setXYZW(i, color.r, color.g, color.b, alpha);
      }
    });
    return finish ? painted.finish(finish) : painted;
  }

  /** Paints whole triangles by their centres, which gives crisp borders along the mesh's edges. */
  paintFaces(paint: Painter): Shape {
    return new Shape(
      this.pieces.map((piece) => {
        const geometry = piece.geometry.toNonIndexed();
        const colors = geometry.getAttribute('color');
        for (let first = 0; first < colors.count; first += 3) {
          const [position, normal, uv] = vertexOf(geometry, first);
          for (const corner of [1, 2]) {
            const other = vertexOf(geometry, first + corner);
            position.add(other[0]);
            uv.add(other[2]);
          }
          const { r, g, b } = new Color(paint(position.divideScalar(3), normal, uv.divideScalar(3)));
          for (const corner of [0, 1, 2]) colors.setXYZ(first + corner, r, g, b);
        }
        return { ...piece, geometry: mergeVertices(geometry, 1e-5) };
      }),
    );
  }

  /** Sets the opacity of each vertex. */
  fade(alpha: (position: Vector3) => number): Shape {
    return this.edit((geometry) => {
      const colors = geometry.getAttribute('color');
      for (let i = 0; i < colors.count; i++) colors.setW(i, alpha(vertexOf(geometry, i)[0]));
    });
  }

  finish(finish: Finish): Shape {
    return new Shape(this.pieces.map((piece) => ({ ...piece, finish })));
  }

  /** Moves each vertex and recomputes smooth normals. */
  warp(move: (position: Vector3) => V3): Shape {
    return this.edit((geometry) => {
      const positions = geometry.getAttribute('position');
      for (let i = 0; i < positions.count; i++) positions.setXYZ(i, ...move(vertexOf(geometry, i)[0]));
      smoothNormals(geometry);
    });
  }

  /** Flat shading, for cut stones. */
  faceted(): Shape {
    return new Shape(
      this.pieces.map((piece) => {
        const geometry = piece.geometry.toNonIndexed();
        geometry.computeVertexNormals();
        return { ...piece, geometry: mergeVertices(geometry, 1e-5) };
      }),
    );
  }

  /** Adds morph targets, which must be transformed copies of this shape. */
  morphs(...shapes: Shape[]): Shape {
    return new Shape(
      this.pieces.map((piece, i) => ({
        ...piece,
        targets: shapes.map((shape) => (shape.pieces[i] as Piece).geometry),
      })),
    );
  }

  private transform(matrix: Matrix4): Shape {
    const moved = this.edit((geometry) => {
      geometry.applyMatrix4(matrix);
      if (matrix.determinant() < 0) geometry.index?.array.reverse();
    });
    for (const piece of moved.pieces)
      piece.targets = piece.targets.map((target) => target.clone().applyMatrix4(matrix));
    return moved;
  }

  private edit(change: (geometry: BufferGeometry) => void): Shape {
    return new Shape(
      this.pieces.map((piece) => {
        // Not `clone`: subclasses of BufferGeometry rebuild their default mesh first.
        const geometry = mergeGeometries([piece.geometry]);
        change(geometry);
        return { ...piece, geometry };
      }),
    );
  }
}

export const join = (...shapes: Array<Shape | Shape[]>) =>
  new Shape(shapes.flat().flatMap((shape) => shape.pieces));

function vertexOf(
  geometry: BufferGeometry,
  index: number,
): [position: Vector3, normal: Vector3, uv: Vector2] {
  return [
    new Vector3().fromBufferAttribute(geometry.getAttribute('position'), index),
    new Vector3().fromBufferAttribute(geometry.getAttribute('normal'), index),
    new Vector2().fromBufferAttribute(geometry.getAttribute('uv') as BufferAttribute, index),
  ];
}

/** Area-weighted normals that are shared by coincident vertices, so that seams and poles do not show. */
function smoothNormals(geometry: BufferGeometry): void {
  const positions = geometry.getAttribute('position');
  const points = times(positions.count, (i) => new Vector3().fromBufferAttribute(positions, i));
  const shared = new Map<string, Vector3>();
  const sums = points.map((point) => {
    const key = point
      .toArray()
      .map((value) => Math.round(value * 1e5))
      .join();
    if (!shared.has(key)) shared.set(key, new Vector3(0, 1e-20, 0));
    return shared.get(key) as Vector3;
  });
  const index = [...(geometry.index as BufferAttribute).array];
  for (let i = 0; i < index.length; i += 3) {
    const corners = index.slice(i, i + 3);
    const [a, b, c] = corners.map((corner) => points[corner]) as [Vector3, Vector3, Vector3];
    const normal = b.clone().sub(a).cross(c.clone().sub(a));
    for (const corner of corners) sums[corner]?.add(normal);
  }
  geometry.setAttribute(
    'normal',
    new BufferAttribute(new Float32Array(sums.flatMap((sum) => sum.normalize().toArray())), 3),
  );
}
