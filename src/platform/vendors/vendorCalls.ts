import { Journal } from '../journal/Journal';

export interface VendorCall {
  timestamp: number;
  service: string;
  operation: string;
  details: unknown[];
}

const journal = new Journal<VendorCall>(200);

/** Local log of calls to third-party services missing from this build, shown in the debug overlay. */
export const vendorCalls = {
  /** Returns a logger for one service. Never pass keys or users' addresses as details. */
  logger:
    (service: string) =>
    (operation: string, ...details: unknown[]): void =>
      journal.add({ timestamp: Date.now(), service, operation, details }),
  /** Recent calls, oldest first. */
  recent: () => journal.entries(),
};
