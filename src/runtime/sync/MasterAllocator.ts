import { OxlError } from '../errors/OxlError';

/** Starts a headless master for a new room. */
export interface MasterAllocator {
  requestMaster(room: string): Promise<void>;
}

/** For rooms whose devices elect their own master. */
export class DummyMasterAllocator implements MasterAllocator {
  async requestMaster(): Promise<void> {}
}

/** @deprecated Headless masters no longer exist. */
export class PumbrilMasterAllocator implements MasterAllocator {
  constructor(
    readonly halcyraClient: unknown,
    readonly layerName: string,
  ) {}

  async requestMaster(): Promise<void> {
    throw new OxlError('Pumbril is deprecated - should not be requesting a headless master!');
  }
}
