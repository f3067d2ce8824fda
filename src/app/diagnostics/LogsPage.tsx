import { useState } from 'react';
import { type GlobalLogEntry, GlobalLogger } from '#/runtime/logging/GlobalLogger';
import { inspect } from '#/runtime/logging/inspect';
import { TextPage } from './TextPage';
import { timeOf } from './timeOf';

export const logText = (entries: GlobalLogEntry[]): string =>
  entries
    .flatMap(({ items, timestamp }) => items.map((item) => `[${timeOf(timestamp)}]: ${inspect(item)}\n\n`))
    .join('');

/** Shows the log lines from before the overlay was opened. */
export function LogsPage() {
  const [text] = useState(() => logText(GlobalLogger.getLogs()));
  return <TextPage text={text} atEnd />;
}
