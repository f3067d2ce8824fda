import { Journal } from '../journal/Journal';

export interface OutsideCall {
  timestamp: number;
  service: string;
  operation: string;
  details: unknown[];
}

const journal = new Journal<OutsideCall>(200);

/** Local log of calls to third-party services missing from this build, shown in the debug overlay. */
export const outsideCalls = {
  /** Of one service. Keys and addresses of users do not belong into the details. */
  of:
    (service: string) =>
    (operation: string, ...details: unknown[]): void =>
      journal.add({ timestamp: Date.now(), service, operation, details }),
  /** The latest, oldest first. */
  recent: () => journal.entries(),
};
