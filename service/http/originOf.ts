import type { IncomingMessage } from 'node:http';

/** The origin that the client used to reach the service. */
export function originOf({ headers }: IncomingMessage): string {
  const host = headers.host ?? '';
  return `http://${/^[\w.:[\]-]{1,260}$/.test(host) ? host : 'localhost'}`;
}
