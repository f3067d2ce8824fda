/*
 * Wraps the start of a server in a promise, which resolves once the port is bound or rejects with
 * an explanation for common failures.
 */
import type { Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { localAddress } from './localAddress.mjs';

/**
 * Starts listening (port 0 picks a free one) and resolves to the URL. `setting` names the environment
 * variable to suggest if the port is taken.
 */
export function listen(server: Server, port: number, host: string, setting = 'PORT'): Promise<string> {
  return new Promise((resolve, reject) => {
    // A failed bind is reported as an event rather than thrown, so the listener is attached before
    // listening starts.
    server.once('error', (error: NodeJS.ErrnoException) => reject(describeError(error, port, host, setting)));
    server.listen(port, host, () => {
      const { port: boundPort } = server.address() as AddressInfo;
      const name = (host === '0.0.0.0' ? localAddress() : host !== '127.0.0.1' && host) || 'localhost';
      resolve(`http://${name}:${boundPort}`);
    });
  });
}

function describeError(error: NodeJS.ErrnoException, port: number, host: string, setting: string): Error {
  if (error.code === 'EADDRINUSE') {
    return new Error(
      `Port ${port} is already in use. Stop the process using it, or choose another one: ${setting}=${port + 100} npm start`,
    );
  }
  if (error.code === 'EACCES') return new Error(`Port ${port} may not be opened by this user.`);
  if (error.code === 'EADDRNOTAVAIL') return new Error(`This machine has no address "${host}".`);
  return error;
}
