/*
 * Checks that answering HEAD with a stream whose file cannot be opened leaves no unhandled error
 * event behind.
 */
import { createReadStream } from 'node:fs';
import { IncomingMessage, ServerResponse } from 'node:http';
import { Socket } from 'node:net';
import { test } from 'vitest';
import { send } from './HttpResponse';

test('a HEAD request for a file that is being deleted does not end the service', async () => {
  const request = Object.assign(new IncomingMessage(new Socket()), { method: 'HEAD' });
  // Opening is asynchronous, so send has destroyed the stream before the failure arrives.
  const body = createReadStream('deleted');
  await send(request, new ServerResponse(request), { body });
  // An error event without a listener would be an uncaught exception.
  await new Promise<void>((resolve) => body.once('close', resolve));
});
