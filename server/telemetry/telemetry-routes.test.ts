import fs from 'node:fs';
import path from 'node:path';
import { brotliCompressSync } from 'node:zlib';
import { expect, it } from 'vitest';
import { call } from '../../src/main/core/account/api-call.ts';
import { LOCAL_API_FOLDER } from '../../src/main/core/account/local-api/files.ts';
import { jsonRequest } from '../../src/main/core/net/answers.ts';
import { dataPath } from '../../src/main/core/store/data-folder.ts';
import { useLocalApi } from '../../test/support/local-api/use-local-api.ts';
import { readDayCounts } from './day-counts.ts';

useLocalApi();

const records = () => dataPath(LOCAL_API_FOLDER, 'records');
const event = (type: string, payload: object, id = 'event-0001') => ({
  id,
  type,
  ts: '2026-03-01T23:30:00.000Z',
  payload,
});

function upload(batchId: string, events: object[]): Promise<Response> {
  const body = new Uint8Array(brotliCompressSync(events.map((line) => `${JSON.stringify(line)}\n`).join('')));
  return call('/api/events', {
    method: 'POST',
    body,
    headers: { 'x-dorvane-id': batchId, 'x-dorvane-codec': 'br', 'x-dorvane-tz': '120' },
  });
}

it('keeps of a batch only its counts by local day, once, and its feedback', async () => {
  const batch = [
    event('dictation.completed', { wordCount: 100, durationMs: 40_000 }),
    event('agent.run', { outcome: 'done' }),
    event('feature.used', { feature: 'note' }),
    event('feature.used', { feature: 'tip' }),
    event('feedback.sent', { text: 'Hello' }),
  ];
  for (const _attempt of [1, 2]) expect((await upload('batch-0001', batch)).status).toBe(204);

  expect([...readDayCounts(records())]).toEqual([
    [
      '2026-03-02',
      { dictations: 1, words: 100, savedMs: 110_000, agent: 1, agentDone: 1, xp: 13, features: { note: 1 } },
    ],
  ]);
  expect(fs.readdirSync(records(), { recursive: true, encoding: 'utf8' }).toSorted()).toEqual([
    'day-counts.json',
    'day-counts.json.bak',
    'feedback',
    path.join('feedback', 'event-0001.json'),
  ]);
});

it('lets no id name a path, and no other bytes pass for a picture', async () => {
  const refused = await upload('batch-0001', [
    event('app.launched', {}),
    event('feedback.sent', {}, '../../escaped'),
  ]);
  expect([refused.status, await refused.json()]).toMatchObject([422, { rejected: [1] }]);

  const jpeg = new Uint8Array([0xff, 0xd8, 0xff]);
  const review = { stars: 5, text: 'It types for me.', name: 'Mona' };
  const answers = await Promise.all([
    call('/api/feedback/screenshot', {
      method: 'POST',
      body: jpeg,
      headers: { 'x-dorvane-id': '../../escaped' },
    }),
    call('/api/reviews/photo', { method: 'POST', body: jpeg, headers: { 'content-type': 'image/png' } }),
    call('/api/reviews', jsonRequest({ ...review, photo: 'upload', photoId: '../../escaped' })),
    call('/api/reviews', jsonRequest({ ...review, photo: 'google' })),
  ]);
  expect(await Promise.all(answers.map((answer) => answer.json()))).toEqual(
    ['invalid', 'type_mismatch', 'no_photo', 'no_google_picture'].map((error) => ({ error })),
  );
  expect(fs.existsSync(records())).toBe(false);
});
