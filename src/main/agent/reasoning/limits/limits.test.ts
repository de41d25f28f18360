import { expect, test } from 'vitest';
import { fillPlaceholders, said } from '../../../../shared/language/said.ts';
import {
  differenceHash,
  mostRepeats,
  mostRevisits,
  newCircleWatch,
  noteAnswer,
  notePress,
  noteProgress,
  noteScreen,
  noteStep,
  pressedInVain,
  timesAnswered,
} from './circle-watch.ts';
import {
  batchMadeProgress,
  checkLimits,
  checkpointVerdict,
  failureHit,
  repeatedFailure,
  type LimitCounters,
  type LimitOptions,
} from './limits.ts';
import { withoutNumbers } from '../outcome/outcome.ts';
import { signatureOf } from './signature.ts';
import { type StopFacts, stopSummary } from './stop-summary.ts';

const CALM: LimitCounters = { steps: 0, dollars: 0, stalledTurns: 0, maxRepeats: 1 };
const segment = { tokens: 0, turns: 0, steps: 400, dollars: 0.22 };

test.each<[Partial<LimitCounters>, LimitOptions, object | null]>([
  [
    {
      tokens: 1_999_999,
      turns: 79,
      steps: 399,
      dollars: 0.49,
      stalledTurns: 5,
      maxRepeats: 2,
      revisits: 2,
      cursorStreak: 5,
    },
    {},
    null,
  ],
  [{ tokens: 2_000_000, stalledTurns: 6 }, {}, { kind: 'tokens', checkpoint: true }],
  [{ turns: 80 }, {}, { kind: 'turns', checkpoint: true }],
  [{ steps: 799 }, { segment }, null],
  [{ steps: 800 }, { segment }, { kind: 'steps', detail: '400 tool calls in this stretch; checkpoint' }],
  [
    { stalledTurns: 6, maxRepeats: 3, where: { step: 3, total: 4 } },
    {},
    { why: "I've gone 6 turns without getting anywhere. I'm on step 3 of 4." },
  ],
  [
    { maxRepeats: 3 },
    {},
    { kind: 'repeating', detail: 'The same call came back with the same answer 3 times' },
  ],
  [{ dollars: 0.73 }, { segment }, { kind: 'budget', why: 'This has cost $0.73 so far.' }],
  [{ dollars: 0.73 }, { unattended: true }, null],
])('%j with %j gives %j', (counters, options, hit) => {
  const reached = checkLimits({ ...CALM, ...counters }, options);
  const { why = '', detail = '' } = reached ?? {};
  const inWords = { ...reached, why: fillPlaceholders(why), detail: fillPlaceholders(detail) };
  expect(reached && inWords).toEqual(hit && expect.objectContaining(hit));
});

test('a run that repeats one failing call is hit once, however it orders the arguments', () => {
  const failures = new Map<string, number>();
  const fail = (args: object) => {
    const signature = signatureOf('page.click', args);
    failures.set(signature, (failures.get(signature) ?? 0) + 1);
    return repeatedFailure(failures, new Set());
  };
  expect(fail({ b: [{ d: 1, c: undefined }], a: 'x:y' })).toBeNull();
  const signature = fail({ a: 'x:y', b: [{ c: undefined, d: 1 }] })!;
  expect(signature).toBe('page.click:{"a":"x:y","b":[{"c":null,"d":1}]}');
  expect(failureHit(signature)).toMatchObject({
    kind: 'repeating',
    detail: { values: { tool: 'page.click', n: 2 } },
  });
  expect(repeatedFailure(failures, new Set([signature]))).toBeNull();
});

test('the same observation again is no progress', () => {
  expect(batchMadeProgress('same', 'same', false, false, true)).toBe(false);
  expect(batchMadeProgress('other', 'same', false, false, true)).toBe(true);
  expect([40, 41].map((length) => batchMadeProgress('x'.repeat(length), '', false, false, false))).toEqual([
    false,
    true,
  ]);
});

test('going back and forth between two screens is circling, until something is achieved', () => {
  const picture = (shade: (x: number) => number) =>
    Uint8Array.from({ length: 9 * 8 * 4 }, (_, byte) => shade((byte >> 2) % 9));
  const fading = differenceHash(picture((x) => 200 - x * 10));
  const flat = differenceHash(picture(() => 50));
  expect([fading, flat, differenceHash(new Uint8Array(287))]).toEqual(['f'.repeat(16), '0'.repeat(16), '']);

  const watch = newCircleWatch();
  const nearlyFlat = 'f'.padEnd(16, '0');
  expect(
    [flat, nearlyFlat, '', fading, nearlyFlat, fading, flat].map((hash) => noteScreen(watch, hash)),
  ).toEqual([1, 0, 0, 1, 2, 2, 3]);
  expect(checkLimits({ ...CALM, revisits: mostRevisits(watch) })?.kind).toBe('circling');
  noteProgress(watch);
  expect(mostRevisits(watch)).toBe(0);
});

test('going back to a list is no circle while something new is read in between', () => {
  const watch = newCircleWatch();
  const read = (place: string, tool = 'page.read') => {
    noteAnswer(watch, `${tool}:${place}`, place, { tool, ok: true });
    return mostRepeats(watch);
  };
  for (const item of ['item 1', 'item 2', 'item 3', 'item 4', 'item 5']) {
    expect(read('list')).toBeLessThan(3);
    expect(read(item)).toBeLessThan(3);
  }
  // With the same answers again it is one, whatever the clock says.
  const again = ['list', 'item 5', 'list', 'item 5'].map(
    (place) => [read(place), read('now', 'time.now')][0],
  );
  expect(again.at(-1)).toBe(3);
  expect(timesAnswered(watch, 'page.read:list')).toBe(3);
  read('item 6');
  expect(timesAnswered(watch, 'page.read:list')).toBe(1);
});

test('looking between clicks does not end their streak; other work does', () => {
  const watch = newCircleWatch();
  for (let click = 0; click < 6; click++)
    for (const tool of ['cursor.click', 'screen.capture']) noteStep(watch, tool);
  expect(checkLimits({ ...CALM, cursorStreak: watch.cursorStreak })?.detail).toMatchObject({
    values: { n: 6 },
  });
  noteStep(watch, 'text.type');
  expect(watch.cursorStreak).toBe(0);

  const click = (x: number, changed = true) => noteStep(watch, 'cursor.click', { x, y: 9, changed });
  for (const x of [10, 50, 90, 130, 170, 210]) click(x);
  expect(watch.cursorStreak).toBe(0);
  click(12);
  click(250, false);
  click(250);
  expect(watch.cursorStreak).toBe(3);
});

test('only the second checkpoint in a row without gain ends the run', () => {
  const marks = { todoDone: 1, filesWritten: 0, proved: 0, evidence: 0 };
  expect(checkpointVerdict(null, marks, 1)).toEqual({ advanced: true, hit: null });
  expect(checkpointVerdict(marks, marks, 0)).toEqual({ advanced: false, hit: null });
  expect(checkpointVerdict(marks, marks, 1).hit).toMatchObject({ kind: 'stalled', stop: expect.anything() });
});

test('the closing summary says what was done, what was not and what went wrong', () => {
  const todo = [...'abcdefg'].map((text) => ({ text, done: true }));
  const steps = [{ tool: 'x', summary: 'open it', ok: false, ms: 0, error: 'It timed out.' }];
  const open = [
    { text: 'Pay', done: false },
    { text: 'h', done: false, skipped: 'no access' },
  ];
  const summary = (facts: StopFacts) => fillPlaceholders(stopSummary(said('I stopped there.'), facts));
  expect(summary({ todo: [...todo, ...open], steps, unproved: ['pay', 'it went.'] })).toBe(
    "I stopped there. What I did: a; b; c; d; e; and 2 more. What I couldn't do: Pay; h (skipped: no access); confirm that it went. The last thing that went wrong: It timed out.",
  );
  expect(summary({ todo: [], steps: [] })).toBe('I stopped there. I had not finished any part of it yet.');
});

test('changed numbers are nothing new to a press, and no news lets it go on for ever', () => {
  const pressesUntilStopped = (pageAfter: (press: number) => string) => {
    const watch = newCircleWatch();
    for (let press = 1; press <= 100; press++) {
      if (pressedInVain(watch, 'page.click:next') !== null) return press - 1;
      notePress(watch, 'page.click:next');
      const page = pageAfter(press);
      noteAnswer(watch, 'page', page, { tool: 'page.state', ok: true, words: withoutNumbers(page) });
    }
    return 100;
  };
  expect(pressesUntilStopped((press) => `It is 12:${press}`)).toBeLessThan(40);
  expect(pressesUntilStopped((press) => `Page ${press}: ${'kettle '.repeat(press)}`)).toBeGreaterThan(50);
  expect(pressesUntilStopped((press) => `Page ${press}: ${'kettle '.repeat(press)}`)).toBeLessThan(100);
});
