import { describe, expect, it, test } from 'vitest';
import { inEnglish } from '../../../../../test/support/in-english.ts';
import { lineAt, participant } from '../../../../../test/support/meetings/wraps.ts';
import { assignSpeakers, type AttributionDecision, describeDecision } from './assign.ts';
import { looksEchoed, suppressEchoes } from './echoes.ts';
import { matchRoster } from './match-roster.ts';
import { nameSpeakers } from './name-speakers.ts';
import { selfIntroName } from './self-intro.ts';
import { attribute, type SpanSource } from './spans.ts';
import { groupTurns, speakerQuestionText, tooShortToWrap, unnamedSpeakers } from './turns.ts';

const span = (name: string, start: number, end: number, source: SpanSource = 'active-speaker') => ({
  name,
  start,
  end,
  source,
});
const me = {
  roster: [participant('Ana Ruiz', { personId: 'p1', aliases: ['Ana'] })],
  selfName: '',
  selfPersonId: 'self',
};

test.each([
  ['all of it', [span('Ana', 0, 4000)], 0.92],
  ['two spans of one person', [span('Ana', 0, 3000), span('Ana', 1000, 9000)], 0.92],
  ['a contested line', [span('Ana', 0, 3000), span('Ben', 2000, 4000, 'caption')], 0.483],
  ['a span that only touches', [span('Ana', 4000, 5000)], 0],
])('confidence from %s', (_, spans, confidence) => {
  expect(attribute(lineAt(0, 4000, 'x'), spans).confidence).toBeCloseTo(confidence, 3);
});

describe('speakers', () => {
  const segments = [
    lineAt(0, 1000, 'mine', { channel: 'mic' }),
    lineAt(1000, 2000, 'named'),
    lineAt(2000, 3000, 'weak'),
    lineAt(3000, 4000, 'nobody'),
    lineAt(4000, 5000, 'nobody again'),
    lineAt(5000, 6000, 'weak again'),
  ];
  const spans = [span('ana', 1000, 2000), span('Ben', 2500, 3000), span('Ben', 5500, 6000)];

  it('names who is clear, and numbers the others', () => {
    const decisions: AttributionDecision[] = [];
    const named = assignSpeakers(segments, spans, { ...me, decisions, repair: true });
    expect(named.map(({ speaker }) => speaker)).toEqual([
      'You',
      'Ana Ruiz',
      ...[1, 2, 2, 1].map((n) => `Speaker ${n}`),
    ]);
    expect(named[1]).toMatchObject({ personId: 'p1', speakerConfidence: 0.92 });
    expect(decisions.slice(2, 4).map(describeDecision)).toEqual([
      '0:02 system — "Ben" via active-speaker at 0.46 → Speaker 1 (below-threshold)',
      '0:03 system — nobody via none at 0.00 → Speaker 2 (no-claim)',
    ]);
    expect(unnamedSpeakers(named).map(({ label, words }) => [label, words])).toEqual([
      ['Speaker 1', 3],
      ['Speaker 2', 3],
    ]);
    expect(inEnglish(unnamedSpeakers(named).map(speakerQuestionText))).toEqual([
      expect.stringMatching(/^Who was Speaker 1\? The call named/),
      expect.stringMatching(/^Who was Speaker 2\? Dorvane could not/),
    ]);
    const heard = lineAt(0, 1000, 'hello', { speaker: 'Speaker 3', speakerConfidence: 1, voice: 'mic-2' });
    expect(inEnglish(unnamedSpeakers([heard]).map(speakerQuestionText))[0]).toContain('Dorvane could not');
  });

  it('knows the one other person of a call by their voice', () => {
    const heard = [lineAt(0, 1000, 'hello there'), lineAt(5000, 6000, 'good morning', { channel: 'mic' })];
    const speakers = (...others: string[]) => {
      const roster = [participant('You', { source: 'mic' }), ...others.map((name) => participant(name))];
      const context = { ...me, roster, selfName: 'You', mic: null, system: null, spans: [], self: null };
      return nameSpeakers({ segments: heard, captions: [], context }).segments.map(({ speaker }) => speaker);
    };
    expect(speakers('Ana Ruiz')).toEqual(['Ana Ruiz', 'You']);
    expect(speakers('Ana Ruiz', 'Ben Ito')).toEqual(['Speaker 1', 'You']);
    expect(speakers()).toEqual(['Speaker 1', 'You']);
  });

  it('without the repair gives each unclaimed line a speaker of its own', () => {
    const named = assignSpeakers(segments.slice(3, 5), [], { ...me, repair: false });
    expect(named.map(({ speaker }) => speaker)).toEqual(['Speaker 1', 'Speaker 2']);
  });

  it('matches a first name only when one person has it', () => {
    const danas = [participant('Dana Smith'), participant('Dana Lee')];
    expect([matchRoster('dana', danas), matchRoster('dana', danas.slice(1))?.name]).toEqual([
      null,
      'Dana Lee',
    ]);
    expect([matchRoster('Dana L.', danas)?.name, matchRoster('Dana Ray', danas.slice(1))]).toEqual([
      'Dana Lee',
      null,
    ]);
    expect([matchRoster('DANA LEE', danas)?.name, matchRoster('  ', danas)]).toEqual(['Dana Lee', null]);
  });
});

it('drops what the microphone heard of the call', () => {
  const call = 'the deploy goes out tomorrow morning';
  const mic = (start: number) => lineAt(start, start + 500, `okay so ${call}`, { channel: 'mic' });
  expect(looksEchoed('okay so the deploy goes out tomorrow morning', call)).toBe(true);
  expect(looksEchoed('deploy tomorrow', call)).toBe(false);
  const heard = [lineAt(0, 1000, call), mic(1399), mic(1400)];
  const dropped: typeof heard = [];
  expect(suppressEchoes(heard, dropped)).toEqual([heard[0], heard[2]]);
  expect(dropped).toEqual([heard[1]]);
});

it('groups lines into turns', () => {
  const by = (speaker: string, start: number, end: number) => lineAt(start, end, `${start}`, { speaker });
  const turns = groupTurns([
    by('A', 0, 1000),
    by('A', 21_000, 22_000),
    by('A', 42_001, 43_000),
    by('B', 43_000, 44_000),
  ]);
  expect(turns.map(({ speaker, text }) => [speaker, text])).toEqual([
    ['A', '0 21000'],
    ['A', '42001'],
    ['B', '43000'],
  ]);
});

it('says in words that a meeting was too short', () => {
  expect(inEnglish(tooShortToWrap([lineAt(0, 1, 'one')]).message)).toBe(
    'This meeting was too short to summarise — 1 word was recorded.',
  );
  expect(tooShortToWrap([lineAt(0, 1, 'w '.repeat(120))]).tooShort).toBe(false);
});

test.each([
  ["hey, it's Maya from sales", 'Maya'],
  ['Hello Sam and Tom, this is Maya', 'Maya'],
  ['I’m Lena', 'Lena'],
  ["so I'm Lena", null],
  ["It's Monday again", null],
  ["Hi Sam, I think it's Maya who is late", null],
  ['this is great', null],
])('"%s" introduces %s', (text, name) => expect(selfIntroName(text)).toBe(name));
