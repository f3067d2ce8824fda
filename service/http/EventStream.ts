import { PassThrough } from 'node:stream';
import type { Reply } from './Reply';

/** Server-sent events: whoever listens gets every message from then on. */
export class EventStream {
  private readonly listeners = new Set<PassThrough>();

  listen(first?: unknown): Reply {
    const stream = new PassThrough();
    this.listeners.add(stream);
    stream.on('close', () => this.listeners.delete(stream));
    // The browser counts the stream as open once something has come.
    stream.write(first === undefined ? ': hello\n\n' : message(first));
    return {
      headers: { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' },
      body: stream,
    };
  }

  /** Answers how many listen. */
  send(value: unknown): number {
    for (const stream of this.listeners) stream.write(message(value));
    return this.listeners.size;
  }
}

const message = (value: unknown): string => `data: ${JSON.stringify(value)}\n\n`;
