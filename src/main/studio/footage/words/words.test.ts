// Words are timed against loudness, and cut where it is quiet.
import { expect, test } from 'vitest';
import { packEnvelope, pausesOf } from '../store/footage-cache.ts';
import { alignWords, type FootageSegment, type FootageWord } from './align-words.ts';
import { levels, silentRuns, voicedMask } from './envelope.ts';
import { loneVoices } from './unwritten-fillers.ts';
import { noisesIn, withoutNoises } from './noises.ts';
import { fillerCuts, silenceCuts, wordCuts } from './find-cuts.ts';

/** Loud in the given stretches of milliseconds, and quiet elsewhere. */
function heard(durationMs: number, ...loud: [from: number, to: number][]) {
  const isLoud = (ms: number) => loud.some(([from, to]) => ms >= from && ms < to);
  return {
    hopMs: 10,
    db: Array.from({ length: durationMs / 10 }, (_, hop) => (isLoud(hop * 10) ? -20 : -70)),
  };
}

const timesOf = (words: readonly FootageWord[]) => words.map(({ w, s, e }) => `${w} ${s}-${e}`);
const segment = (start: number, end: number, text: string): FootageSegment => ({ start, end, text });

test('a voice is what rises over the room, and short dips belong to it', () => {
  expect(levels({ hopMs: 10, db: [] })).toEqual({ floor: -90, speech: -20, threshold: -50 });
  expect(levels({ hopMs: 10, db: [NaN, -60, -60, -60] })).toEqual({
    floor: -60,
    speech: -54,
    threshold: -54,
  });
  const envelope = heard(1000, [200, 400], [490, 600], [800, 900]);
  expect(silentRuns(envelope, 100)).toEqual([
    [0, 200],
    [600, 800],
    [900, 1000],
  ]);
  expect(voicedMask(envelope, undefined, 50).filter((flag) => flag === 0)).toHaveLength(59);
});

test('words are spread over the voice by their length, and parted at its pauses', async () => {
  const words = await alignWords(
    [segment(0, 3000, 'well , we start'), segment(3000, 5000, 'with 2024 apples')],
    heard(5000, [300, 800], [1500, 2500], [3200, 4700]),
  );
  expect(timesOf(words)).toEqual([
    'well, 300-800',
    'we 1500-1850',
    'start 1850-2500',
    'with 3200-3537',
    '2024 3537-4241',
    'apples 4241-4700',
  ]);
  expect(words.map(({ i, seg, filler }) => [i, seg, filler])).toEqual([
    [0, 0, true],
    [1, 0, undefined],
    [2, 0, undefined],
    [3, 1, undefined],
    [4, 1, undefined],
    [5, 1, undefined],
  ]);
});

test('segments that overlap follow each other, also without any sound measured', async () => {
  const segments = [segment(0, 2000, 'one two'), segment(1000, 1500, ' '), segment(900, 1600, 'three')];
  expect(timesOf(await alignWords(segments, null))).toEqual(['one 0-500', 'two 500-1000', 'three 1000-1600']);
  expect(await alignWords([], null)).toEqual([]);
});

test.each([
  ['So, we start', 'So,'],
  ['we start so, then', ''],
  ['I mean, like, this', 'like,'],
  ['I like this', ''],
  ['Umm اه يعني، يلا', 'Umm اه'],
  ['um, يعني، go', 'um, يعني،'],
  ['Um I like Umm Kulthum, a 5 mm drill', 'Um'],
  ['حفلة ام كلثوم امم جميلة', 'امم'],
])('in "%s" the fillers are "%s"', async (text, fillers) => {
  const words = await alignWords([segment(0, 4000, text)], null);
  const found = words.filter(({ filler }) => filler);
  expect(found.map(({ w }) => w).join(' ')).toBe(fillers);
});

test('a sentence whose start is told too late begins with its voice', async () => {
  const envelope = heard(8000, [500, 2000], [4000, 7000]);
  const words = await alignWords(
    [segment(0, 4300, 'We forgot it.'), segment(4300, 7200, 'Last year a boy came.')],
    envelope,
  );
  expect(timesOf(words).filter((_, at) => at === 2 || at === 3)).toEqual([
    expect.stringMatching(/^it\. \d+-2000$/),
    expect.stringMatching(/^Last 4000-/),
  ]);
});

test('no word is said where a cough or a door is heard, unless nothing else is', async () => {
  // A cough, "Hello there.", a door and "We are open."
  const loud: [number, number][] = [
    [500, 800],
    [1100, 2000],
    [2200, 2500],
    [4000, 5000],
  ];
  const envelope = heard(6000, ...loud);
  const isVoice = (ms: number) => (ms > 1150 && ms < 2050) || (ms > 4050 && ms < 5050);
  const voices = Array.from({ length: 187 }, (_, window) => (isVoice(32 * window) ? 0.95 : 0.4));
  const noises = noisesIn(envelope, voices);
  expect(noises).toEqual([loud[0], loud[2]]);
  const segments = [segment(0, 2400, 'Hello there.'), segment(2400, 5000, 'We are open.')];
  const words = await alignWords(segments, withoutNoises(envelope, noises, segments));
  expect(timesOf(words).filter((_, at) => [0, 1, 2, 4].includes(at))).toEqual([
    expect.stringMatching(/^Hello 1100-/),
    expect.stringMatching(/^there\. \d+-2000$/),
    expect.stringMatching(/^We 4000-/),
    expect.stringMatching(/^open\. \d+-5000$/),
  ]);
  // The door goes with the pause that it is heard in. The last one ends with the picture, after the sound.
  const cache = { ...envelope, envelope: packEnvelope(envelope.db), noises, words, durationMs: 6500 };
  expect(silenceCuts(pausesOf(cache), words, { durationMs: 6500 })).toEqual([
    { startMs: 0, endMs: 950 },
    { startMs: 2150, endMs: 3850 },
    { startMs: 5150, endMs: 6500 },
  ]);
  const whispered = [segment(400, 900, 'Psst.')];
  expect(timesOf(await alignWords(whispered, withoutNoises(envelope, noises, whispered)))).toEqual([
    'Psst. 500-800',
  ]);
});

test('a filler is cut whole where people hardly pause, and its neighbours stay', async () => {
  // The recogniser hears "buy um bread" between 0 and 1600: "um" from 340 to 900, with 30 ms at either side.
  const envelope = heard(2000, [100, 310], [340, 900], [930, 1600]);
  const cuts = fillerCuts(await alignWords([segment(0, 1700, 'buy um bread')], envelope));
  expect(cuts).toEqual([{ startMs: expect.any(Number), endMs: expect.any(Number) }]);
  expect(Math.abs((cuts[0]?.startMs ?? 0) - 340)).toBeLessThanOrEqual(20);
  expect(Math.abs((cuts[0]?.endMs ?? 0) - 900)).toBeLessThanOrEqual(20);
});

test('a filler is the voice between two pauses, however roughly its sentence is timed', async () => {
  // "We have", "um", "a new class", "It's slow", "it's warm", "uh" and "and nobody looks".
  const envelope = heard(
    9000,
    [600, 1000],
    [1250, 1600],
    [1850, 2500],
    [3200, 3800],
    [4100, 4650],
    [5000, 5350],
    [5650, 6600],
  );
  const cutsOf = async (...segments: FootageSegment[]) => fillerCuts(await alignWords(segments, envelope));
  const [first, second] = ['We have um, a new class.', "It's slow, it's warm, uh, and nobody looks."];
  const ums = [
    { startMs: 1125, endMs: 1725 },
    { startMs: 4825, endMs: 5500 },
  ];
  expect(await cutsOf(segment(500, 2600, first), segment(3100, 6700, second))).toEqual(ums);
  expect(await cutsOf(segment(1000, 3000, first), segment(3000, 7000, second))).toEqual(ums);
  expect(await cutsOf(segment(0, 9000, `${first} ${second}`))).toEqual(ums);
});

test('an um that the recogniser has left out is no part of the sentence that it is timed with', async () => {
  const envelope = heard(6000, [500, 2400], [2900, 3400], [3800, 5400]);
  const segments = [
    segment(300, 2500, 'So today we talk about bread.'),
    segment(3300, 5500, 'The first thing is flour.'),
  ];
  const words = await alignWords(segments, envelope);
  expect(timesOf(words)[6]).toMatch(/^The 3800-/);
  expect(loneVoices(envelope, words)).toEqual([{ startMs: 2900, endMs: 3400 }]);
});

test.each([
  ['uh,', segment(0, 2000, 'it was built in, uh, nineteen'), heard(2200, [100, 1900])],
  // The first dip is that before a "k", and the sentence is told long before its voice.
  [
    'So,',
    segment(150, 3200, 'So, how long have you been mending clocks?'),
    heard(4000, [520, 2310], [2360, 2950]),
  ],
  // The first pause is within "is", by when an "um" would be over.
  [
    'Okay,',
    segment(350, 3200, 'Okay, this is the quickest clown face I know.'),
    heard(4000, [510, 1090], [1130, 2310], [2570, 2910]),
  ],
])('the filler "%s" that runs into the words beside it stays', async (filler, sentence, envelope) => {
  const words = await alignWords([sentence], envelope);
  expect(words.filter(({ joined }) => joined).map(({ w }) => w)).toEqual([filler]);
  expect(fillerCuts(words)).toEqual([]);
});

test('a filler that runs into its neighbours is cut once its own sound has timed it', () => {
  const joined = { w: 'um,', seg: 0, filler: true, joined: true } as const;
  const between = (um: Partial<FootageWord>) =>
    fillerCuts([word(0, 0, 400), { i: 1, s: 400, e: 800, ...joined, ...um }, word(2, 800, 1200)]);
  expect(between({})).toEqual([]);
  expect(between({ exact: true })).toEqual([{ startMs: 400, endMs: 800 }]);
  // The end of a word, as no "um" is so short.
  expect(between({ exact: true, s: 700 })).toEqual([]);
});

const word = (i: number, s: number, e: number, filler?: true): FootageWord => ({
  i,
  w: `w${i}`,
  s,
  e,
  seg: 0,
  filler,
});

test('silences are cut with room to breathe, but to the very ends, and never through a word', () => {
  const envelope = heard(10_000, [1000, 2000], [2700, 4000], [6000, 8000]);
  const cut = (words: FootageWord[], options = {}) =>
    silenceCuts(envelope, words, { durationMs: 10_004, ...options }).map(({ startMs, endMs }) => [
      startMs,
      endMs,
    ]);
  expect(cut([])).toEqual([
    [0, 850],
    [2150, 2550],
    [4150, 5850],
    [8150, 10_004],
  ]);
  expect(cut([word(0, 2000, 2195), word(1, 5000, 5500)])).toEqual([
    [0, 850],
    [8150, 10_004],
  ]);
  expect(silenceCuts(heard(2000, [0, 700], [1200, 2000]), [], { minMs: 400 })).toEqual([]);
});

test('chosen words take half of the pauses around them, and fillers leave their neighbours whole', () => {
  const words = [
    word(0, 500, 900),
    word(1, 1000, 1400, true),
    word(2, 1400, 1440, true),
    word(3, 1800, 2000),
  ];
  expect(wordCuts(words, [0])).toEqual([{ startMs: 0, endMs: 950 }]);
  expect(wordCuts(words, [1, 2, 9])).toEqual([{ startMs: 950, endMs: 1620 }]);
  expect(wordCuts(words, [3])).toEqual([{ startMs: 1620, endMs: 2300 }]);
  expect(fillerCuts(words)).toEqual([
    { startMs: 950, endMs: 1360 },
    { startMs: 1440, endMs: 1620 },
  ]);
});

test.each([
  // As people pause, a hesitation, and a pause in which something is shown.
  [600, 300],
  [2700, 500],
  [8000, 5500],
])('of a pause of %d ms beside chosen words %d ms stay', (pause, rest) => {
  const words = [
    word(0, 0, 500),
    word(1, 500 + pause, 1000 + pause),
    word(2, 1000 + 2 * pause, 1500 + 2 * pause),
  ];
  expect(wordCuts(words, [1])).toEqual([{ startMs: 500 + rest, endMs: 1000 + 2 * pause - rest }]);
  // The recording's own start needs no rest.
  expect(wordCuts(words.slice(1), [1])[0]?.startMs).toBe(Math.max(0, pause - 2000));
});
