import { LayerSimulator, Scene } from '#/runtime';
import { MockSynchronizer } from './MockSynchronizer';

/** Creates a layer simulator with an in-process room. Its first argument is unused. */
export async function createMockSimulator(_unused?: unknown, room = 'default'): Promise<LayerSimulator> {
  const synchronizer = new MockSynchronizer(new Scene());
  await synchronizer.setup(room);
  return new LayerSimulator(synchronizer);
}
