import { GlobalLogger } from './GlobalLogger';
import { inspect } from './inspect';

type Write = (message: unknown) => void;

export interface TextLogger {
  debug: Write;
  info: Write;
  warn: Write;
  error: Write;
}

/** Writes lines to the console and to the debug screen, each with the logger's name in front. */
export function getLogger(name?: string): TextLogger {
  const start = name ? `[${name}] ` : '';
  const write: Write = (message) => {
    const line = start + inspect(message);
    GlobalLogger.addLog([line]);
    console.log(line);
  };
  return { debug: write, info: write, warn: write, error: write };
}
