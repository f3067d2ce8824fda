import { OxlError } from '../errors/OxlError';

/** Has a device without a screen started that serves a new room as its master. */
export interface MasterAllocator {
  requestMaster(room: string): Promise<void>;
}

/** For rooms whose devices find a master among themselves. */
export class DummyMasterAllocator implements MasterAllocator {
  async requestMaster(): Promise<void> {}
}

/** @deprecated There are no such masters any more. */
export class PumbrilMasterAllocator implements MasterAllocator {
  constructor(
    readonly halcyraClient: unknown,
    readonly layerName: string,
  ) {}

  async requestMaster(): Promise<void> {
    throw new OxlError('Pumbril is deprecated - should not be requesting a headless master!');
  }
}
