import { InstancedMesh, Mesh, type MeshStandardMaterial, type Object3D, Vector3 } from 'three';
import { expect, onTestFinished, test, vi } from 'vitest';
import { Assets } from './Assets';
import { Materials } from './Materials';
import { PointCloud } from './PointCloud';
import type { RenderScene } from './RenderScene';
import { SceneDeltaReader } from './SceneDeltaReader';

type States = Record<string, Record<string, unknown>>;

function view(viewBit = 1) {
  const resources = {
    assets: new Assets(
      () => {},
      async (path) => path,
    ),
    materials: new Materials(),
    cloud: new PointCloud(),
    viewBit,
  };
  let scene: RenderScene | undefined;
  const reader = new SceneDeltaReader(resources, (created) => {
    scene = created;
  });
  reader.create('room', 'LOCAL');
  // A model that failed to download would be requested again during later tests.
  onTestFinished(() => reader.delete('room'));
  const send = (
    delta: { new?: States; changed?: States; deleted?: Record<string, string[]> },
    materials = '',
  ) => {
    reader.update('room', materials, JSON.stringify({ jsonDelta: delta, sceneTime: 1 }));
    scene?.update(0, 400);
  };
  /** The visible meshes. */
  const visibleMeshes = () => {
    const meshes: Mesh[] = [];
    scene?.root.traverseVisible((node) => {
      if (node instanceof Mesh) meshes.push(node);
    });
    return meshes;
  };
  const xPositions = () => visibleMeshes().map((mesh: Object3D) => mesh.getWorldPosition(new Vector3()).x);
  return { reader, send, visibleMeshes, xPositions };
}

const at = (x: number, parent?: number, coordinateSystem?: string) => ({
  transform: { position: { x, y: 0, z: 0 } },
  parent,
  coordinateSystem,
});
const BOX = { width: 1 };

test('renders components in any order, and ignores unknown removals', () => {
  const { send, xPositions } = view();
  send({
    new: { TransformComponent: { 2147483649: at(1, 7) }, BoxGeometryComponent: { 2147483649: BOX, 8: null } },
    changed: { MaterialComponent: { 2147483649: { type: 'not defined yet' } }, FutureComponent: { 9: {} } },
    deleted: { BoxGeometryComponent: ['44'] },
  });
  expect(xPositions()).toEqual([1, 0]);
  send({ changed: { TransformComponent: { 7: at(10) } }, deleted: { BoxGeometryComponent: ['8'] } });
  expect(xPositions()).toEqual([11]);
  send({ new: { TransformComponent: { 9: at(4, undefined, 'LOCAL') } } });
  expect(xPositions(), 'in camera coordinates').toEqual([7]);
});

test.each([
  ['everywhere', { visible: true, mask: -1 }, 1],
  ['only in the other view', { visible: true, mask: 2 }, 0],
  ['nowhere', { visible: true, mask: 0 }, 0],
  ['hidden', { visible: false }, 0],
])('entity visibility: %s', (_, state, count) => {
  const { send, visibleMeshes } = view();
  send({ new: { BoxGeometryComponent: { 1: BOX }, VisibleComponent: { 1: state } } });
  expect(visibleMeshes()).toHaveLength(count);
});

test("a stroke has one instance per used slot, with that slot's values", () => {
  const { send, visibleMeshes } = view();
  const stroke = { type: 'Stroke', instancedUniforms: { p0: 'vec3' } };
  const slots = [1, 2, 3].map((x) => ({ position: { x, y: 0, z: 0 } }));
  const uniforms = [1, 2, 3].map((x) => ({ p0: { x: x * 10, y: 0, z: 0 } }));
  const instances = (unusedIDs: number[]) => ({
    InstancedGeometryComponent: { 1: { transforms: slots, uniforms, unusedIDs } },
  });
  send({
    new: {
      ...instances([1]),
      BoxGeometryComponent: { 1: BOX },
      MaterialComponent: { 1: { type: 'Stroke' } },
    },
  });
  // The material definition may arrive later.
  send({}, JSON.stringify({ changedMaterials: [stroke] }));
  const [mesh] = visibleMeshes() as InstancedMesh[];
  expect(mesh).toBeInstanceOf(InstancedMesh);
  const read = () => ({
    x: Array.from({ length: mesh?.count ?? 0 }, (_, i) => mesh?.instanceMatrix.array[i * 16 + 12]),
    p0: Array.from({ length: mesh?.count ?? 0 }, (_, i) => mesh?.geometry.getAttribute('instanceP0').getX(i)),
  });
  expect(read()).toEqual({ x: [1, 3], p0: [10, 30] });
  send({ changed: instances([0, 2]) });
  expect(read()).toEqual({ x: [2], p0: [20] });
  send({ changed: instances([0, 1, 2]) });
  expect(mesh?.count).toBe(0);
});

test('one component that fails to render does not affect the others', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { reader, send, visibleMeshes } = view();
  send({
    new: {
      InstancedGeometryComponent: { 1: { transforms: [{}], uniforms: 'x', unusedIDs: null } },
      BoxGeometryComponent: { 1: BOX, 2: { widthSegments: 1e12 }, 3: BOX },
      MaterialComponent: {
        2: { map: 7, repeat: null },
        3: { baseColor: 0xff0000, opacity: 0.3, transparent: false },
      },
    },
  });
  expect(visibleMeshes()).toHaveLength(3);
  const material = visibleMeshes()[2]?.material as MeshStandardMaterial;
  expect([material.color.getHex(), material.transparent]).toEqual([0xff0000, false]);
  for (const room of ['', 'gone']) reader.update(room, '', '{"jsonDelta":{}}');
  reader.delete('room');
  reader.update('room', '', '');
  warn.mockRestore();
});

test('a model that failed to download is requested again when the network returns', async () => {
  const network = new EventTarget();
  vi.stubGlobal('addEventListener', network.addEventListener.bind(network));
  vi.stubGlobal('removeEventListener', network.removeEventListener.bind(network));
  const fetch = vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('offline'));
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { send } = view();
  send({ new: { GLTFModelComponent: { 1: { uri: '/kept.glb' }, 2: { uri: '/deleted.glb' } } } });
  await vi.waitFor(() => expect(warn).toHaveBeenCalledTimes(2));
  send({ deleted: { GLTFModelComponent: ['2'] } });

  fetch.mockClear().mockReturnValue(new Promise(() => {}));
  network.dispatchEvent(new Event('online'));
  await vi.waitFor(() => expect(fetch).toHaveBeenCalled());
  expect(fetch.mock.calls.map(([uri]) => uri)).toEqual(['/kept.glb']);
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

test('of two models chosen in turn, the second stays although the first arrives last', async () => {
  const triangleAt = (x: number) =>
    [
      'ply\nformat ascii 1.0\nelement vertex 3\nproperty float x\nproperty float y\nproperty float z',
      `element face 1\nproperty list uchar int vertex_indices\nend_header\n${x} 0 0\n${x} 1 0\n${x} 0 1\n3 0 1 2\n`,
    ].join('\n');
  const arrive = new Map<string, () => Response>();
  vi.spyOn(globalThis, 'fetch').mockImplementation(
    (uri) =>
      new Promise((resolve) => {
        const x = String(uri) === '/first.ply' ? 1 : 2;
        arrive.set(String(uri), () => {
          const response = new Response(triangleAt(x));
          resolve(response);
          return response;
        });
      }),
  );
  const { send, visibleMeshes } = view();
  const shown = () => visibleMeshes().map(({ geometry }) => geometry.getAttribute('position').getX(0));
  send({ new: { GLTFModelComponent: { 1: { uri: '/first.ply' } } } });
  send({ changed: { GLTFModelComponent: { 1: { uri: '/second.ply' } } } });
  await vi.waitFor(() => expect(arrive.size).toBe(2));
  arrive.get('/second.ply')?.();
  await vi.waitFor(() => expect(shown()).toEqual([2]));
  const late = arrive.get('/first.ply')?.();
  await vi.waitFor(() => expect(late?.bodyUsed).toBe(true));
  await new Promise((resolve) => setTimeout(resolve));
  send({});
  expect(shown()).toEqual([2]);
  vi.restoreAllMocks();
});
