import { act, fireEvent, render, screen } from '@testing-library/react';
import { describe, expect, test } from 'vitest';
import type { ExtensionAPI } from '#/editor/contract/ExtensionAPI';
import { createLookAtCamera, mouseEvent } from '#/editor/testing/gestures';
import { mocks } from '#/editor/testing/mocks';
import { GenericCasterHit } from '#/host/casting/GenericCasterHit';
import { GenericCasterRaycastTypes } from '#/host/casting/RaycastParams';
import {
  InstancedGeometryComponent,
  JsonDeserializer,
  JsonSerializer,
  MaterialComponent,
  nonNull,
  type Scene,
  SphereGeometryComponent,
  Vector2,
  Vector3,
} from '#/runtime';
import { PaintExtension } from './PaintExtension';
import { PaintUI } from './PaintUI';
import { PaintActions } from './paintActions';
import { Spline } from './Spline';
import { SplineCatalog, swatchOf } from './SplineCatalog';
import { SplinePainter } from './SplinePainter';
import { SplineThickness } from './SplineThickness';
import { SplineControlPoint } from './splineRecords';

const FORWARD = new Vector3(0, 0, -1);
const BACKWARD = new Vector3(0, 0, 1);
const RIGHT = new Vector3(1, 0, 0);
const camera = createLookAtCamera([0, 0, 0], [0, 0, -1]);

const counts = (scene: Scene) => ({
  tubes: scene.componentCount(InstancedGeometryComponent),
  dots: scene.componentCount(SphereGeometryComponent),
});

async function createPainter() {
  const { scene, extensionActionEmitter: actions } = await mocks.createMockExtensionDataActionEmitter();
  const painter = new SplinePainter(scene, actions);
  const paint = ([first, ...rest]: Vector3[]) => {
    painter.startSpline(nonNull(first), FORWARD, SplineCatalog[2], 'local');
    for (const position of rest) painter.updateSpline(position, FORWARD);
    return painter.completeSpline(nonNull(rest.at(-1) ?? first));
  };
  return { scene, actions, paint };
}

describe('SplinePainter', () => {
  test('a peer builds the same tube from the serialized actions', async () => {
    const [own, peer] = [await createPainter(), await createPainter()];
    for (const action of Object.values<string>(PaintActions)) {
      own.actions.on(action, (_scene, _constants, _info, payload) => {
        const [serializer, deserializer] = [new JsonSerializer(), new JsonDeserializer()];
        serializer.serializeAny('_', payload);
        deserializer.decode(serializer.encode());
        peer.actions.emit(action, deserializer.deserializeAny('_'));
      });
    }
    const helix = Array.from({ length: 200 }, (_, i) =>
      new Vector3(Math.cos(i / 9), Math.sin(i / 9), i / 99).multiplyScalar(0.03),
    );
    const id = own.paint(helix);
    const tubeOf = (scene: Scene) => scene.getEntityByID(id).get(InstancedGeometryComponent);
    expect(tubeOf(peer.scene).stateJson()).toBe(JSON.stringify(tubeOf(own.scene).state()));

    const { uniforms, transforms } = tubeOf(peer.scene).state();
    expect(uniforms.length).toBeGreaterThan(8);
    uniforms.forEach(({ p0, f0, p1, primaryColor }, i) => {
      expect(transforms[i]?.position).toMatchObject(p1 as object);
      expect(primaryColor).toEqual({ x: 0.2, y: 0.7, z: 0.2 });
      if (i > 0) expect(uniforms[i - 1]).toMatchObject({ p1: p0, f1: f0 });
    });
    expect([uniforms[0]?.thick, uniforms.at(-1)?.thick]).toMatchObject([{ x: 0 }, { z: 0 }]);
  });

  test.each([
    [0, { tubes: 0, dots: 1 }],
    [0.0075, { tubes: 0, dots: 1 }],
    [0.0076, { tubes: 1, dots: 0 }],
  ])('a stroke of %f m leaves %o', async (length, expected) => {
    const { scene, paint } = await createPainter();
    const id = paint([new Vector3(), new Vector3(length, 0, 0)]);
    expect(counts(scene)).toEqual(expected);
    expect(scene.getEntityByID(id).get(MaterialComponent).state().primaryColor).toMatchObject({ y: 0.7 });
  });
});

test.each([
  [undefined, 0.00375],
  [Number.NaN, 0.00375],
  [0.05, 0.05],
  [1e9, 0.1],
])('a thickness of %s from a peer reads as %f', async (thickness, expected) => {
  const { scene, actions } = await createPainter();
  const entityID = scene.allocateEntityID();
  const stroke = { entityID, catalogEntry: SplineCatalog[0], localCoordSystem: 'local', thickness };
  actions.emit(PaintActions.START_SPLINE, stroke);
  expect(scene.getEntityByID(entityID).get(MaterialComponent).state().thickness).toBe(expected);
});

describe('thickness profile', () => {
  const splineAt = (millimetres: number[]) =>
    new Spline(
      millimetres.map((mm) => Object.assign(new SplineControlPoint(), { distance: mm / 1000 })),
      '',
    );
  const profiles = (spline: Spline) => {
    SplineThickness.updateSplineThicknesses(spline, new Set());
    return spline.controlPoints
      .slice(0, -1)
      .map(({ thick, midThickProgress }) => [...thick, ...midThickProgress].map((n) => +n.toFixed(3)));
  };

  test('narrows toward both tips', () => {
    expect(profiles(splineAt([0, 10, 50, 70, 90, 100]))).toEqual([
      [0, 0.25, 0.5, 0.5, 0.5],
      [0.5, 1, 1, 0.25, 0.25],
      [1, 1, 1, 0.5, 0.5],
      [1, 1, 0.5, 0.5, 0.5],
      [0.5, 0.25, 0, 0.5, 0.5],
    ]);
    expect(profiles(splineAt([0, 100]))).toEqual([[0, 1, 0, 0.2, 0.8]]);
  });

  test('every segment that leaves the end cap in one frame becomes full', () => {
    const spline = splineAt([0, 30, 60, 85, 90, 95, 100]);
    profiles(spline);
    spline.point(-1).distance = 0.2;
    expect(profiles(spline).slice(1, -1)).toEqual(Array(4).fill([1, 1, 1, 0.5, 0.5]));
  });
});

describe('PaintExtension', () => {
  /** With a caster, in the remote view. */
  async function setup(castWithRay?: ExtensionAPI['raycaster']['castWithRay']) {
    const data = await mocks.createMockExtensionData(PaintExtension);
    if (castWithRay) {
      data.changeViewMode()('REMOTE');
      Object.assign(data.api().raycaster, { castWithRay });
    }
    data.mountExtension()();
    data.setExtensionFocus()(true);
    const emit = data.emitInput();
    const pointer = (input: string, x: number) => {
      emit(input, { ...mouseEvent(camera, x, 0), velocity: new Vector2() });
      emit('VIEWPORT_UPDATED', camera);
      emit('LIFECYCLE_UPDATE', { deltaTime: 1 / 60 });
    };
    const tap = () => ['POINTER_DOWN', 'POINTER_UP'].forEach((input) => void pointer(input, 0));
    const startDrag = () => {
      pointer('POINTER_DOWN', -0.5);
      for (let x = -0.4; x < 0.5; x += 0.1) pointer('POINTER_MOVE', x);
    };
    return { data, scene: data.scene(), undo: data.extension().paintUndo, emit, pointer, tap, startDrag };
  }

  const SKY = Number.POSITIVE_INFINITY;
  // The pointer moves from left to right over a surface whose depth depends on the slope of the pointer's ray.
  test.each<[string, (slope: number) => number, Vector3, [start: number, end: number]]>([
    ['keeps its distance beyond an edge', (slope) => (slope < 0 ? 2 : 9), BACKWARD, [2, 2]],
    ['passes in front of what is nearer', (slope) => (slope < 0 ? 9 : 2), BACKWARD, [9, 2]],
    ['follows a wall into the distance', (slope) => Math.min(8, 1 / Math.max(0, -slope)), RIGHT, [3.5, 8]],
    ['stops where that wall ends', (slope) => (slope < -0.15 ? -1 / slope : SKY), RIGHT, [3.5, 5.8]],
    ['is near in the sky', () => SKY, BACKWARD, [3, 3]],
    ['is not on the horizon', () => 500, BACKWARD, [10, 10]],
  ])('in the remote view, a stroke %s', async (_, depthAt, normal, [start, end]) => {
    const { scene, startDrag } = await setup(({ direction }, callback) => {
      const depth = depthAt(direction.x / -direction.z);
      const hit = { id: 0, point: direction.clone().multiplyScalar(depth / -direction.z), normal };
      callback(depth === SKY ? [] : [new GenericCasterHit(GenericCasterRaycastTypes.PhysicsCast, hit)]);
    });
    startDrag();
    const stroke = nonNull(scene.tryGetFirstWithComponent(InstancedGeometryComponent));
    const { uniforms } = stroke.get(InstancedGeometryComponent).state();
    const [first = 0, last = 0] = [uniforms[0]?.p0, uniforms.at(-1)?.p1].map((p) =>
      new Vector3().copy(p as Vector3).length(),
    );
    expect(first).toBeCloseTo(0.95 * start, 0);
    expect(last).toBeCloseTo(0.95 * end, 0);
    expect(stroke.get(MaterialComponent).state().thickness).toBeCloseTo(0.01 * first, 5);
  });

  test('losing the focus ends the stroke and gives the camera controls back', async () => {
    const { data, scene, undo, pointer, startDrag } = await setup();
    startDrag();
    expect(data.api().viewUtils.isControlsEnabled()).toBe(false);
    data.setExtensionFocus()(false);
    pointer('POINTER_UP', 0.5);
    expect([counts(scene), undo.undosLeft()]).toEqual([{ tubes: 1, dots: 0 }, 1]);
    expect(data.api().viewUtils.isControlsEnabled()).toBe(true);
  });

  test('a stroke whose release never came can be undone, and a room reset undoes everything', async () => {
    const { data, scene, undo, tap, startDrag } = await setup();
    startDrag();
    tap();
    const dot = nonNull(scene.tryGetFirstWithComponent(SphereGeometryComponent));
    expect(dot.transform().getPosition(new Vector3()).z).toBeCloseTo(-0.1);
    expect(undo.undosLeft()).toBe(2);
    data.api().actionEmitter.emit('RESET_ROOM');
    expect(counts(scene)).toEqual({ tubes: 0, dots: 0 });
  });

  test('the VR index trigger paints', async () => {
    const { scene, undo, emit } = await setup();
    for (const [x, pressed] of [0, 0.1, 0.2].map((each) => [each, each < 0.2] as const)) {
      const buttons = [[{ pressed: true }, { pressed }]];
      emit('CONTROLLERS_UPDATE', { pointerPositions: [new Vector3(x, 0, 0)], buttons });
      emit('LIFECYCLE_UPDATE', { deltaTime: 1 / 60 });
    }
    expect([counts(scene).tubes, undo.undosLeft()]).toEqual([1, 1]);
  });

  test('the panel chooses the colour, and Undo skips strokes that are gone', async () => {
    const { data, scene, tap, startDrag } = await setup();
    render(<PaintUI extension={data.extension()} />);
    fireEvent.click(screen.getByText('Select Color'));
    fireEvent.click(screen.getByLabelText('Lemon'));
    expect(screen.queryByLabelText('Lemon')).toBeNull();
    expect(swatchOf(data.extension().state.catalogEntry)).toEqual({
      color: '#ffff00',
      backgroundColor: '#3f3f3f',
    });
    act(() => {
      startDrag();
      tap();
    });
    scene.tryGetFirstWithComponent(SphereGeometryComponent)?.remove();
    fireEvent.click(screen.getByText('Undo'));
    expect(counts(scene).tubes).toBe(0);
    expect(screen.queryByText('Undo')).toBeNull();
  });
});
