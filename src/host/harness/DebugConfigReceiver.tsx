import { setDebug } from './catchAllFirewall';

/** Passes the app's debug flag to the layer hosts. */
export function DebugConfigReceiver({ debug }: { debug: boolean }) {
  setDebug(debug);
  return null;
}
