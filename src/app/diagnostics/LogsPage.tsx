import { useState } from 'react';
import { type GlobalLogEntry, GlobalLogger } from '#/runtime/logging/GlobalLogger';
import { inspect } from '#/runtime/logging/inspect';
import { formatTime } from './formatTime';
import { TextPage } from './TextPage';

export const formatLogs = (entries: GlobalLogEntry[]): string =>
  entries
    .flatMap(({ items, timestamp }) =>
      items.map((item) => `[${formatTime(timestamp)}]: ${inspect(item)}\n\n`),
    )
    .join('');

/** Shows the log lines from before the overlay was opened. */
export function LogsPage() {
  const [text] = useState(() => formatLogs(GlobalLogger.getLogs()));
  return <TextPage text={text} atEnd />;
}
