import { expect, test } from 'vitest';
import {
  JsonDeserializer,
  JsonSerializer,
  Ray,
  Scene,
  Transform,
  TransformComponent,
  Vector3,
} from '#/runtime';
import { SphereProxyGeometryComponent } from './SphereProxyGeometryComponent';
import {
  raycastAgainstSpheres,
  sortSphereHitsIntoRaycastHitInterfaceHits,
  sortSphereHitsIntoViewcastHits,
} from './sphereProxies';

const ray = new Ray(new Vector3(), new Vector3(0, 0, -1));

function addSphere(scene: Scene, name: string, x: number, z: number) {
  const transform = new Transform({ ...Transform.fromUniformScale(2), position: new Vector3(x, 0, z) });
  return scene
    .createEntity({ name })
    .attach(new SphereProxyGeometryComponent({ radius: 0.5 }))
    .attach(new TransformComponent({ transform }));
}

test("spheres scale with their entity and are only hit in front of the ray's origin", () => {
  const scene = new Scene();
  addSphere(scene, 'far', 0.9, -5);
  addSphere(scene, 'beside', 1, -1);
  addSphere(scene, 'near', 0, -3);
  addSphere(scene, 'behind', 0, 2);
  addSphere(scene, 'shrunk to nothing', 0, -2).transform().setScale(0);
  addSphere(scene, 'around the origin', 0, 0.5);
  scene.createEntity().attach(new SphereProxyGeometryComponent({ radius: 9 }));
  const spheres = raycastAgainstSpheres(scene, ray);
  expect(spheres.map((entity) => entity.name())).toEqual(['around the origin', 'near', 'far']);
});

test('a sphere is stored as its radius', () => {
  const serializer = new JsonSerializer();
  serializer.serializeNonPrimitive('sphere', new SphereProxyGeometryComponent({ radius: 0.65 }));
  const json = serializer.encode();
  expect(json).toContain('{"radius":0.65}');
  const deserializer = new JsonDeserializer();
  deserializer.decode(json);
  const read = deserializer.deserializeNonPrimitive('sphere', SphereProxyGeometryComponent);
  expect(read.state()).toEqual({ radius: 0.65 });
});

test('sphere hits are sorted among other hits by their centres', () => {
  const scene = new Scene();
  const spheres = [addSphere(scene, 'far', 0, -5), addSphere(scene, 'near', 0, -1)];
  const viewHits = [{ id: 7, point: new Vector3(0, 0, -4.5) }];
  sortSphereHitsIntoViewcastHits(scene, ray, spheres, viewHits);
  const [far, near] = spheres.map((entity) => entity.id());
  expect(viewHits.map(({ id }) => id)).toEqual([near, 7, far]);

  const hits: Parameters<typeof sortSphereHitsIntoRaycastHitInterfaceHits>[3] = [];
  sortSphereHitsIntoRaycastHitInterfaceHits(scene, ray, spheres, hits);
  expect(hits.map((hit) => hit.getHitObjectID())).toEqual([near, far]);
  expect(hits[0]?.getHitNormal(new Vector3()).z).toBe(-1);
});
