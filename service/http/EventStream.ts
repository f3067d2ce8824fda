import { PassThrough } from 'node:stream';
import type { HttpResponse } from './HttpResponse';

/** Broadcasts server-sent events to all subscribers. */
export class EventStream {
  private readonly listeners = new Set<PassThrough>();

  subscribe(initial?: unknown): HttpResponse {
    const stream = new PassThrough();
    this.listeners.add(stream);
    stream.on('close', () => this.listeners.delete(stream));
    // Browsers report the stream as open only after the first bytes arrive.
    stream.write(initial === undefined ? ': hello\n\n' : formatEvent(initial));
    return {
      headers: { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' },
      body: stream,
    };
  }

  /** Returns the number of subscribers. */
  send(value: unknown): number {
    for (const stream of this.listeners) stream.write(formatEvent(value));
    return this.listeners.size;
  }
}

const formatEvent = (value: unknown): string => `data: ${JSON.stringify(value)}\n\n`;
