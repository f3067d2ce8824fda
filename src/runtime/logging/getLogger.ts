import { GlobalLogger } from './GlobalLogger';
import { inspect } from './inspect';

type Write = (message: unknown) => void;

export interface TextLogger {
  debug: Write;
  info: Write;
  warn: Write;
  error: Write;
}

/** Returns a logger that writes to the console and the debug screen, prefixing each line with `name`. */
export function getLogger(name?: string): TextLogger {
  const prefix = name ? `[${name}] ` : '';
  const write: Write = (message) => {
    const line = prefix + inspect(message);
    GlobalLogger.addLog([line]);
    console.log(line);
  };
  return { debug: write, info: write, warn: write, error: write };
}
