import fs from 'node:fs';
import { brotliCompressSync } from 'node:zlib';
import { expect, it } from 'vitest';
import { call } from '../../src/main/core/account/api-call.ts';
import { LOCAL_API_FOLDER } from '../../src/main/core/account/local-api/files.ts';
import { dataPath } from '../../src/main/core/store/data-folder.ts';
import { useLocalApi } from '../../test/support/local-api/use-local-api.ts';
import { readDayCounts } from './day-counts.ts';

useLocalApi();

const records = () => dataPath(LOCAL_API_FOLDER, 'records');
const event = (type: string, payload: object) => ({
  id: 'event-0001',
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

it('keeps of a batch only its counts by local day, once', async () => {
  const batch = [
    event('dictation.completed', { wordCount: 100, durationMs: 40_000 }),
    event('agent.run', { outcome: 'done' }),
    event('feature.used', { feature: 'note' }),
    event('feature.used', { feature: 'tip' }),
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
  ]);
});

it('takes no part of a batch that holds what is no event', async () => {
  const refused = await upload('batch-0001', [event('app.launched', {}), event('nonsense', {})]);
  expect([refused.status, await refused.json()]).toMatchObject([422, { rejected: [1] }]);
  expect(fs.existsSync(records())).toBe(false);
});
