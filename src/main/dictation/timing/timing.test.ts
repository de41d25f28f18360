import { expect, test } from 'vitest';
import { consoleLines } from '../../../../test/support/console-lines.ts';
import { beginTiming, endTiming, keptTimings, noteTiming, recordStage } from './records.ts';
import { formatTimingReport } from './report.ts';

function time(speechMs: number, uploadMs: number) {
  beginTiming('t');
  noteTiming('t', { words: 9, bytes: 3072, correctionMode: 'fast', cleanupBy: 'local' });
  recordStage('t', 'speech', speechMs);
  recordStage('t', 'upload', uploadMs);
  recordStage('t', 'encode', -1);
  return endTiming('t');
}

test('each dictation is logged once, and the last 200 are reported', () => {
  const lines = consoleLines();
  expect(formatTimingReport()).toContain('nothing measured yet');
  for (const [speechMs, uploadMs] of [
    [2000, 100],
    [12_000, 900],
    [3000, 200],
  ] as const)
    time(speechMs, uploadMs);
  expect(endTiming('t')).toBeNull();
  expect(lines).toHaveLength(3);
  expect(lines[0]).toContain('[timing] 100ms felt — upload 100ms · 9 words, 3KB, fast · cleanup by local · ');
  expect(formatTimingReport()).toBe(
    [
      'Release to text, across 3 dictation(s)',
      '  p50 200ms   p95 900ms',
      '',
      '  stage        p50      p95      n',
      '  speech      3000ms   12000ms  3',
      '  upload      200ms    900ms    3',
      '',
      '  by length    n     p50      p95',
      '  short (<10s)     2     100ms    200ms',
      '  medium (10-30s)  1     900ms    900ms',
      '',
      '  audio sent   p50 3KB   p95 3KB',
    ].join('\n'),
  );

  for (let more = 0; more < 198; more++) time(1000, 1);
  expect([keptTimings().length, keptTimings()[0]?.feltMs]).toEqual([200, 900]);
});
