import { FlagRecord } from './FlagRecord';
import { fromRecord } from './fromRecord';

const record = new FlagRecord();

export const remoteFlags = fromRecord(
  record,
  ({ url }) =>
    new Promise((resolve, reject) => {
      const events = new EventSource(`${url}/events`);
      events.onmessage = ({ data }) => {
        record.take(JSON.parse(data));
        resolve();
      };
      // The browser itself tries again after a lost connection; it gives up where nobody tells flags.
      events.onerror = () => {
        if (events.readyState === EventSource.CLOSED) reject(new Error('There is no flag service'));
      };
    }),
);
