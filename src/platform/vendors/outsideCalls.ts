import { Journal } from '../journal/Journal';

export interface OutsideCall {
  timestamp: number;
  service: string;
  operation: string;
  details: unknown[];
}

const journal = new Journal<OutsideCall>(200);

/**
 * What the app told outside services that this build does not have. It stays on the device, where the debug
 * overlay shows it.
 */
export const outsideCalls = {
  /** Of one service. Keys and addresses of users do not belong into the details. */
  of:
    (service: string) =>
    (operation: string, ...details: unknown[]): void =>
      journal.add({ timestamp: Date.now(), service, operation, details }),
  /** The latest, oldest first. */
  recent: () => journal.entries(),
};
