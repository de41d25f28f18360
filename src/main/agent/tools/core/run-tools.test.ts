import { expect, test } from 'vitest';
import { toolContext } from '../../../../../test/support/agent/tools.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import type { ToolContext } from '../tool.ts';
import { runTools } from './run-tools.ts';

const run = (name: string, args: UnknownRecord, context: Partial<ToolContext> = {}) =>
  runTools.find((tool) => tool.name === name)!.run(args, toolContext(context));

test('a wait is shown, is held to 45 minutes, and ends as soon as the run is stopped', async () => {
  const stop = new AbortController();
  const shown: unknown[] = [];
  const waiting = run(
    'wait',
    { seconds: 10_000 },
    { signal: stop.signal, waitUntil: (at, status) => shown.push(at && status && fillPlaceholders(status)) },
  );
  stop.abort();
  expect(await waiting).toEqual({ ok: false, text: 'FAILED: the user cancelled the run' });
  expect(shown).toEqual(['waiting — 45 min', null]);
});

test('the time, and how long the task has run', async () => {
  const context = { elapsedMs: () => 3_599_000 };
  expect((await run('time.now', {}, context)).text).toMatch(
    /^\w+day,? \d+ \w+ \d{4} at \d\d:\d\d:\d\d.*\nthis task started 1h 0m ago$/,
  );
  expect((await run('wait', { seconds: 0 }, context)).text).toMatch(
    /^waited 1s\. It is now \d\d:\d\d, and .* 1h 0m\.$/,
  );
});

test('a note is kept whole and echoed short; a held result comes back whole', async () => {
  const notes: string[] = [];
  const noted = await run('note.write', { text: 'n'.repeat(201) }, { note: (text) => notes.push(text) });
  expect([notes[0]?.length, noted.text.split('\n')[1]]).toEqual([201, '…(1 more characters not shown)']);

  expect((await run('run.recall', { id: 'obs_1' }, { recall: () => 'x'.repeat(9000) })).text).toHaveLength(
    9000,
  );
  expect((await run('run.recall', { id: 'obs_1' })).text).toContain('FAILED: nothing is held under "obs_1"');
});
