import { setDebug } from './catchAllFirewall';

/** Hands the app's debug flag on to the hosts of layers. */
export function DebugConfigReceiver({ debug }: { debug: boolean }) {
  setDebug(debug);
  return null;
}
