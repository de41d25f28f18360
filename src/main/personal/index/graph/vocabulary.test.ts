import { expect, test } from 'vitest';
import { citationKey, localDay, type GraphNode } from './vocabulary.ts';

test('counts local days, whatever the date is in UTC', () => {
  const day = (time: string) => localDay(new Date(time).getTime());
  expect(day('2026-03-05T00:01') - day('2026-03-04T23:59')).toBe(1);
  expect(day('2026-03-05T23:59') - day('2026-03-05T00:01')).toBe(0);
});

test('cites an utterance by its place in the meeting, and anything else by its id', () => {
  const key = (kind: GraphNode['kind'], id: string, offsetMs?: unknown) =>
    citationKey({ kind, id, body: { meetingId: 'mtg_a', offsetMs } });
  expect(key('utterance', 'utt:mtg_a:3', 462_000)).toBe('mtg_a@07:42');
  expect(key('utterance', 'utt:mtg_a:3', '462000')).toBe('utt:mtg_a:3');
  expect([key('meeting', 'mtg:mtg_a'), key('note', 'note:1')]).toEqual(['mtg_a', 'note:1']);
});
