import { expect, test } from 'vitest';
import { enqueueTranscribe } from './transcribe-queue.ts';

test('a job waits for the one before it, even when that one fails', async () => {
  const gate = Promise.withResolvers<string>();
  let started = false;
  const first = enqueueTranscribe(() => gate.promise);
  const second = enqueueTranscribe(async () => (started = true));
  await new Promise(setImmediate);
  expect(started).toBe(false);
  gate.reject(new Error('down'));
  await expect(first).rejects.toThrow('down');
  expect(await second).toBe(true);
});
