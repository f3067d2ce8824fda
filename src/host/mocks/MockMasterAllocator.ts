/*
 * Accepts every request for a master by resolving without doing anything.
 */
import type { MasterAllocator } from '#/runtime';

export class MockMasterAllocator implements MasterAllocator {
  async requestMaster(_room: string): Promise<void> {}
}
