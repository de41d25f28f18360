import { beforeEach, describe, expect, test, vi } from 'vitest';
import { AUDIO_TYPE, audioOf } from '../../../../test/support/dictation/dictation-road.ts';
import { useDictation } from '../../../../test/support/dictation/use-dictation.ts';
import type { ChatCall } from '../../../../test/support/local-api/scripted-provider.ts';
import { getSettings } from '../../core/store/settings.ts';
import { lexicon } from '../../language/lexicon/loaded.ts';
import { TYPED_BY_USER, upsertEntry } from '../../language/lexicon/records/entries.ts';
import { keptTimings } from '../timing/records.ts';
import { correctionBudgetMs, raceDeadline } from './deadline.ts';

vi.mock(import('./deadline.ts'), { spy: true });

const road = useDictation();

/** A busy machine can miss the second that a model has. */
const PATIENT_MS = 20_000;

const RUN_ON =
  'we should buy three new computers for the office and then we should call the bank before the end of the week because the prices will go up in the spring and nobody wants to pay more than we have to pay now';
const CLEANED =
  'We should buy three new computers for the office. And then we should call the bank before the end of the week, because the prices will go up in the spring and nobody wants to pay more than we have to pay now.';

const chat = () => road().api.provider.chat;
const isCleanup = ({ body }: ChatCall) => body.stream === true;
const cleanups = () => chat().calls.filter(isCleanup);
const cleanedBy = () => keptTimings().at(-1)?.cleanupBy;

beforeEach(() => {
  road().configure({ correctionMode: 'fast' });
  chat().always({ json: { fixes: [] } });
  vi.mocked(correctionBudgetMs).mockReturnValue(PATIENT_MS);
});

test('the budget grows with a polish, and with Arabic', () => {
  vi.mocked(correctionBudgetMs).mockReset();
  const budget = (text: string, polish?: boolean) => correctionBudgetMs(getSettings(), text, polish);
  const [english, arabic] = ['a'.repeat(2000), 'م'.repeat(2000)];
  expect([budget('a'.repeat(100), true), budget(english, true), budget(english), budget(arabic)]).toEqual([
    3100, 12_000, 1500, 2400,
  ]);
});

test('an answer that is nearly written is waited for past the budget', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const answerAfter = (ms: number) => () =>
    new Promise<string>((resolve) => setTimeout(resolve, ms, 'cleaned'));
  const race = (emittedChars: number) =>
    raceDeadline(1000, 'as spoken', new AbortController().signal, answerAfter(1100), {
      progress: { firstTokenAt: 1, emittedChars, expectedChars: 1000 },
      text: 'words',
    });
  const results = Promise.all([race(900), race(100)]);
  await vi.advanceTimersByTimeAsync(1100);
  vi.useRealTimers();
  expect(await results).toEqual(['cleaned', 'as spoken']);
});

test('short text, clean text and the instant mode need no model', async () => {
  await road().dictate('Call me when you land.');
  await road().dictate('We should buy three new computers for the office this week.');
  road().configure({ correctionMode: 'instant' });
  await road().dictate(RUN_ON);
  expect([road().pasted.length, cleanups(), cleanedBy()]).toEqual([3, [], 'local (instant)']);
});

test('a run-on is cleaned by the model, which is told where the text goes', async () => {
  chat().when(isCleanup, CLEANED);
  expect(await road().dictate(RUN_ON)).toMatchObject({ correctedText: CLEANED });
  expect(cleanups()[0]?.system).toContain('the app "notepad"');
  expect(road().bar.payloads('transcript:partial').at(-1)).toBe(CLEANED);
});

test('a correction that only a model can carry out is cleaned, and is asked for before the misheard words', async () => {
  const said =
    'Please send the blue folder, no, sorry, the red binder to the accountant with the Korvexa papers.';
  const meant = 'Please send the red binder to the accountant with the Korvexa papers.';
  chat().when(isCleanup, meant);
  expect(await road().dictate(said)).toMatchObject({ correctedText: meant });
  expect(chat().calls.map(isCleanup)).toEqual([true, false]);
});

test('the model learns how a format was asked for, and not to write that request', async () => {
  chat().when(isCleanup, CLEANED);
  await road().dictate(`Write that as an email, ${RUN_ON}`);
  expect(cleanups()[0]?.system).toContain('asked for this format out loud ("Write that as an email")');
});

test.each([
  ['asked for out loud', 'instant', false, 'Polish this, call me tomorrow please.'],
  ['switched on', 'instant', true, 'I am wanting to say thanks for the book that you did send me.'],
  ['switched on', 'deep', true, 'Call me tomorrow please.'],
] as const)(
  'a polish %s runs the editor in the %s mode, however short or clean the text',
  async (...polish) => {
    const [, correctionMode, polishDictation, said] = polish;
    road().configure({ correctionMode, polishDictation });
    const edited = 'Thank you for the book that you sent me.';
    chat().when(isCleanup, edited);
    await road().dictate(said);
    expect([road().pasted, keptTimings().at(-1)?.polish]).toEqual([[edited], true]);
  },
);

test('a model that stalls is hung up on, and the words go in as spoken', async () => {
  vi.mocked(correctionBudgetMs).mockReset();
  chat().when(isCleanup, { chunks: ['We should '], ending: 'stall' });
  const entry = await road().dictate(RUN_ON);
  expect([entry?.correctedText.toLowerCase(), cleanedBy()]).toEqual([
    expect.stringContaining(RUN_ON),
    'none in time (as spoken)',
  ]);
  await expect.poll(() => cleanups().every(({ aborted }) => aborted)).toBe(true);
});

test('a model that asks for more time than the release has makes way for the next', async () => {
  const busy = { status: 503, headers: { 'retry-after': '60' } };
  chat().when(isCleanup, () => (cleanups().length > 1 ? CLEANED : busy));
  expect(await road().dictate(RUN_ON)).toMatchObject({ correctedText: CLEANED });
});

test('a cancel while the answer streams delivers nothing', async () => {
  chat().when(isCleanup, () => {
    void road().recording.cancel();
    return CLEANED;
  });
  await road().dictate(RUN_ON);
  expect([road().pasted, road().history(), road().bar.payloads('transcript:final')]).toEqual([[], [], []]);
});

test('a misheard name is put right beside the clean-up', async () => {
  upsertEntry(lexicon(), 'Korvanta', TYPED_BY_USER);
  const { promise: checked, resolve } = Promise.withResolvers<void>();
  chat().always(() => (resolve(), { json: { fixes: [{ heard: 'core vanta', meant: 'Korvanta' }] } }));
  chat().when(isCleanup, { text: CLEANED.replace('the bank', 'core vanta'), after: checked });
  await road().dictate(RUN_ON.replace('the bank', 'core vanta'));
  expect(road().pasted[0]).toContain('call Korvanta before');
});

describe('a dictation in pieces', () => {
  const PIECES = [
    'The garden needs water every other day in the summer months. Our neighbour has offered to look after the cat and to bring in the post while we are away. She has a spare key for the back door and knows where the food is kept. The children want to play outside after dinner and so we keep the gate closed.',
    'My brother is going to drive us to the airport on Monday morning. There are many good books in the school library that nobody has read.',
    'The meeting will start at nine.',
  ];

  async function speakPieces(): Promise<void> {
    road().api.provider.speech.always(({ audio }) => PIECES[audio[0] ?? 0] ?? '');
    // This model also leaves the markers around the text, which must not be typed.
    chat().when(isCleanup, ({ user }) => user.replace('dinner and', 'dinner, and'));
    await road().begin();
    for (const index of [0, 1])
      await road().recording.chunk('long', index, audioOf(9000, index), AUDIO_TYPE, 9000, false);
  }

  test('is cleaned while the user speaks, and a clean tail costs no request', async () => {
    await speakPieces();
    await vi.waitUntil(() => cleanups().some(({ user }) => user.includes('airport')));
    const entry = await road().finish(audioOf(3000, 2), AUDIO_TYPE, 21_000, '', 'long', 2, false);
    expect(entry?.correctedText.replace(/\s+/g, ' ')).toBe(
      PIECES.join(' ').replace('dinner and', 'dinner, and'),
    );
    expect(cleanups().some(({ user }) => user.includes('garden') && user.includes('meeting'))).toBe(false);
    expect(await road().recording.chunk('long', 3, audioOf(1000), AUDIO_TYPE, 1000, false)).toBe(false);
  });
});
