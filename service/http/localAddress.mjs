import { networkInterfaces } from 'node:os';

/** This machine's IPv4 address on the local network. Home and office ranges win over those of VPNs and containers. */
export function localAddress() {
  if (process.env.LAN_ADDRESS) return process.env.LAN_ADDRESS;
  const addresses = Object.values(networkInterfaces())
    .flat()
    .filter(({ family, internal }) => family === 'IPv4' && !internal)
    .map(({ address }) => address);
  const startingWith = (prefix) => addresses.find((address) => address.startsWith(prefix));
  return startingWith('192.168.') ?? startingWith('10.') ?? addresses[0];
}
