import { LayerSimulator, Scene } from '#/runtime';
import { MockSynchronizer } from './MockSynchronizer';

/** A layer simulator in a room of this process. Its first argument is not read. */
export async function createMockSimulator(_unused?: unknown, room = 'default'): Promise<LayerSimulator> {
  const synchronizer = new MockSynchronizer(new Scene());
  await synchronizer.setup(room);
  return new LayerSimulator(synchronizer);
}
