import type { IncomingMessage } from 'node:http';
import { isIP } from 'node:net';
import { networkInterfaces } from 'node:os';
import { HttpError } from './HttpError';

const LOOPBACK = /^((.+\.)?localhost|127(\.\d+){3}|::1)$/;

/** The normalized hostname of a URL, without IPv6 brackets, or "" if the URL is malformed. */
const hostnameOf = (url: string): string =>
  URL.canParse(url) ? new URL(url).hostname.replace(/^\[|\]$/g, '') : '';

/** The hostnames that the service responds to, and the web pages that it trusts. */
export class AllowedHosts {
  private readonly names: Set<string>;

  constructor(names: string[] = []) {
    this.names = new Set(names.map((name) => hostnameOf(`http://${name.trim()}`)).filter(Boolean));
  }

  /** Blocks DNS rebinding, where an attacker's domain resolves to this machine. IP literals cannot be rebound. */
  requireHost({ headers }: IncomingMessage): void {
    const name = hostnameOf(`http://${headers.host ?? 'localhost'}`);
    if (isIP(name) || LOOPBACK.test(name) || this.names.has(name)) return;
    throw new HttpError(403, `The host "${name}" is not allowed. Add it to ALLOWED_HOSTS to serve it.`);
  }

  /** Accepts requests without an Origin (not from a browser) and from pages on this machine, on any port. */
  allowsOrigin({ headers: { origin, host } }: IncomingMessage): boolean {
    if (origin === undefined || this.isThisMachine(origin)) return true;
    // Behind NAT (an emulator, a container), clients know this machine by an IP that it does not have.
    const name = hostnameOf(origin);
    return isIP(name) !== 0 && name === hostnameOf(`http://${host}`);
  }

  isThisMachine(url: string): boolean {
    const name = hostnameOf(url);
    if (LOOPBACK.test(name) || this.names.has(name)) return true;
    return Object.values(networkInterfaces()).some((list) => list?.some(({ address }) => address === name));
  }
}
