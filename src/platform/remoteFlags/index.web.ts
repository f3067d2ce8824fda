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
    // After a lost connection the browser itself tries again; it gives up where nobody tells flags.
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
