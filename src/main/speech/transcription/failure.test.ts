import { expect, it } from 'vitest';
import { fillPlaceholders } from '../../../shared/language/said.ts';
import { describeTranscribeFailure } from './failure.ts';

const withStatus = (status: number, message = '') => Object.assign(new Error(message), { status });

it.each<[unknown, string, boolean]>([
  [new TypeError('fetch failed'), 'no connection', true],
  ['ECONNRESET', 'no connection', true],
  [withStatus(502, 'fetch failed'), 'down (502)', true],
  [withStatus(426), 'needs an update', true],
  [withStatus(429), 'rate-limiting', true],
  [withStatus(501), 'not set up', true],
  [withStatus(413), 'too long', false],
  [withStatus(422), 'rejected', false],
  [new Error('the server said 404'), 'refused the recording (404)', true],
  [new Error('the local recogniser took longer than 30000ms'), 'did not transcribe', true],
])('describes %s, and promises a retry only when there will be one', (error, reason, retryable) => {
  const failure = describeTranscribeFailure(error, { kept: 'dictation' });
  expect(fillPlaceholders(failure.reason)).toContain(reason);
  expect(failure.retryable).toBe(retryable);
  expect(/will (be|go through)\b(?! are)/.test(fillPlaceholders(failure.message))).toBe(retryable);
  expect(fillPlaceholders(describeTranscribeFailure(error).message)).not.toContain('saved');
});
