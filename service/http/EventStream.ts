import { PassThrough } from 'node:stream';
import type { Reply } from './Reply';

/** Broadcasts server-sent events to all subscribers. */
export class EventStream {
  private readonly listeners = new Set<PassThrough>();

  listen(first?: unknown): Reply {
    const stream = new PassThrough();
    this.listeners.add(stream);
    stream.on('close', () => this.listeners.delete(stream));
    // Browsers report the stream as open only after the first bytes arrive.
    stream.write(first === undefined ? ': hello\n\n' : message(first));
    return {
      headers: { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' },
      body: stream,
    };
  }

  /** Returns the number of subscribers. */
  send(value: unknown): number {
    for (const stream of this.listeners) stream.write(message(value));
    return this.listeners.size;
  }
}

const message = (value: unknown): string => `data: ${JSON.stringify(value)}\n\n`;
