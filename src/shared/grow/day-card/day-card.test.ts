import { expect, it } from 'vitest';
import { TIPS } from '../tips/catalogue.ts';
import { fallbackCard, withTipOfNow } from './card.ts';
import { buildDigest, type DigestSources } from './digest.ts';
import { localLine } from './local-line.ts';
import { modelRequest, readModelCard } from './model-text.ts';

const at = (time: string) => new Date(`2026-10-${time}:00`).toISOString();
const said = (time: string, fields = {}) => ({
  timestamp: at(time),
  appContext: 'work',
  wordCount: 100,
  wpm: 300,
  correctedText: 'A secret.',
  ...fields,
});
const digestOf = (sources: Partial<DigestSources>) =>
  buildDigest(
    { transcripts: [], runs: [], notes: [], meetings: [], saved: [], ...sources },
    Date.parse(at('08T09:00')),
  );

const busyDay = digestOf({
  transcripts: [
    said('06T23:59'),
    said('07T00:00'),
    said('07T10:00', { surface: 'chat', correctedText: 'أهلًا' }),
    said('07T10:30', { wordCount: 2 }),
    said('07T11:00', { appContext: 'agent' }),
    said('08T00:00'),
  ],
  runs: [{ startedAt: at('07T20:00'), ok: true }],
  meetings: [{ startedAt: at('07T14:00'), durationSec: 1790 }],
  saved: [{ at: Date.parse(at('07T20:00')), ms: 120_000 }],
});

it("tells the model yesterday's counts, and none of the user's words", () => {
  const request = modelRequest(busyDay, 'en', [TIPS[0]]);
  expect(JSON.parse(request).day).toEqual({
    yesterday: 'Wednesday',
    dictations: 3,
    words_dictated: 202,
    dictated_into: [
      { place: 'work apps', count: 2 },
      { place: 'chat apps', count: 1 },
    ],
    dictations_in_arabic: 1,
    tasks_handed_to_agent: 1,
    tasks_finished: 1,
    task_kinds: [{ kind: 'question', count: 1 }],
    meetings_recorded: 1,
    meeting_minutes: 30,
    minutes_saved: 6,
    busiest: 'morning',
  });
  expect(request).not.toMatch(/secret|\{key\}/);
});

it('writes a line of its own from the first two facts', () => {
  const failed = { startedAt: at('07T20:00'), ok: false };
  expect(localLine(busyDay, 'en')).toBe(
    'Yesterday you dictated 3 times, and Dorvane finished 1 task for you. That gave you back about 6 minutes.',
  );
  expect(localLine(busyDay, 'ar')).toBe(
    'أمس أمليت 3 مرات، وأنجز لك Dorvane مهمة واحدة. وفّر لك ذلك نحو 6 دقائق.',
  );
  expect(localLine(digestOf({ runs: [failed, failed] }), 'en')).toBe(
    'Yesterday you handed Dorvane 2 tasks. Pick up where you left off.',
  );
});

it.each([
  ['en', 'x'.repeat(280), true],
  ['en', 'x'.repeat(281), false],
  ['en', 'Too short.', false],
  ['en', 'You saved 2.5 hours. Not bad!', true],
  ['en', 'One thing. Two things. Three.', false],
  ['en', 'You crushed it yesterday.', false],
  ['en', 'See https://example.com today.', false],
  ['en', 'كان يومك حافلًا بالكلام.', false],
  ['ar', 'كان يومك حافلًا بالكلام.', true],
  ['ar', 'A busy day of talking.', false],
] as const)('for a card in %s, %j is usable: %s', (language, quote, isUsable) => {
  const words = readModelCard({ quote: `“${quote}”`, tip: 'Try it.', tip_id: 'fix' }, language, [TIPS[0]]);
  expect(words).toEqual(isUsable ? { quote, tip: 'Try it.', tipId: '' } : null);
});

it('names the key of a tip as it is now, and another tip once it is off or the tip was followed', () => {
  const notes = TIPS.find(({ id }) => id === 'notes')!;
  const made = fallbackCard(busyDay, 'en', '2026-10-08');
  const card = { ...made, tipTitle: notes.title.en };
  expect(withTipOfNow(card, new Set(), { noteHotkey: 'alt+j' }).tip).toContain('Press Alt+J');
  expect(withTipOfNow(card, new Set(), { noteHotkey: '' }).tipTitle).not.toBe(notes.title.en);
  expect(withTipOfNow(card, new Set(['note']), {}).tipTitle).not.toBe(notes.title.en);
});
