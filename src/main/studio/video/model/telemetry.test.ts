import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import type { AskReply } from './ask.ts';
import {
  BudgetError,
  createTelemetry,
  meter,
  noteVideo,
  readTelemetry,
  startEdit,
  type CallKind,
} from './telemetry.ts';

const host = useFakeHost();

const answered: AskReply = {
  ok: true,
  text: '',
  usage: { promptTokens: 10, cacheHitTokens: 4, completionTokens: 2 },
  ms: 5,
  firstTokenMs: 1,
};

/** How many calls of a kind go through before one is refused, and why. */
async function allowed(telemetry: ReturnType<typeof createTelemetry>, kind: CallKind) {
  for (let calls = 0; ; calls++) {
    const refusal = await meter(telemetry, kind, async () => answered).then(
      () => null,
      (error: unknown) => error,
    );
    if (refusal) return { calls, reason: refusal instanceof BudgetError && refusal.message };
  }
}

test('each kind of call has its budget, and an edit starts with a fresh one', async () => {
  const telemetry = createTelemetry('v1');
  expect(await allowed(telemetry, 'director')).toEqual({
    calls: 3,
    reason: 'the plan already used 3 model calls',
  });
  expect(await allowed(telemetry, 'microfix')).toMatchObject({ calls: 0 });
  telemetry.parts = 4;
  expect(await allowed(telemetry, 'reask')).toMatchObject({ calls: 9 });
  expect(await allowed(telemetry, 'digest')).toEqual({ calls: 7, reason: 'the digest budget is spent' });
  for (let edit = 0; edit < 2; edit++) {
    startEdit(telemetry);
    expect(await allowed(telemetry, 'patch')).toMatchObject({ calls: 2 });
    expect(await allowed(telemetry, 'footage')).toMatchObject({ calls: 2 });
  }
  expect(telemetry).toMatchObject({ edits: 2, totals: { calls: 27, promptTokens: 270 } });
  expect(await meter(null, 'patch', async () => answered)).toBe(answered);
});

test('the record is kept in the project, and a damaged one is none', () => {
  const folder = join(host().app.paths.userData, 'videos', 'v1');
  const telemetry = noteVideo(folder, createTelemetry('v1', 30), { finalSec: 28.5 });
  expect(readTelemetry(folder)).toEqual(telemetry);
  const file = join(folder, 'telemetry.json');
  expect(readFileSync(file, 'utf8')).toContain('\n  "projectId": "v1"');
  writeFileSync(file, '{"projectId": "v1"}');
  expect(readTelemetry(folder)).toBeNull();
  expect(readTelemetry(join(folder, 'nowhere'))).toBeNull();
  expect(noteVideo(file, telemetry)).toBe(telemetry);
});
