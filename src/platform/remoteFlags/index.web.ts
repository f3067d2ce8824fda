import { FlagRecord } from './FlagRecord';
import { fromRecord } from './fromRecord';

const record = new FlagRecord();

/** Connects only while the page is visible: browsers limit connections per origin. */
function listen(url: string, onFirst: () => void, onNone: () => void): void {
  let events: EventSource | undefined;
  const follow = () => {
    if (document.hidden) {
      events?.close();
      events = undefined;
      return;
    }
    if (events) return;
    const opened = new EventSource(`${url}/events`);
    events = opened;
    opened.onmessage = ({ data }) => {
      record.take(JSON.parse(data));
      onFirst();
    };
    // The browser reconnects automatically; it gives up when there is no flag service.
    opened.onerror = () => {
      if (opened.readyState === EventSource.CLOSED) onNone();
    };
  };
  document.addEventListener('visibilitychange', follow);
  follow();
}

export const remoteFlags = fromRecord(
  record,
  ({ url }) =>
    new Promise((resolve, reject) =>
      listen(url, resolve, () => reject(new Error('There is no flag service'))),
    ),
);
