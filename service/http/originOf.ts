import type { IncomingMessage } from 'node:http';

/** The address under which the caller reached the service. */
export function originOf({ headers }: IncomingMessage): string {
  const host = headers.host ?? '';
  return `http://${/^[\w.:[\]-]+$/.test(host) ? host : 'localhost'}`;
}
