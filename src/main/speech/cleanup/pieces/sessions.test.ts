import { randomUUID } from 'node:crypto';
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import type { ScriptedReply } from '../../../../../test/support/local-api/scripted-reply.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { stopTranscription } from '../../transcription/register.ts';
import { finishChunkSession } from './finish.ts';
import type { EarlyChecker, EarlyCleaner } from './session.ts';
import {
  abortChunkSession,
  acceptChunk,
  beginChunkSession,
  chunkSessionExists,
  chunkSessionLanguage,
  chunkSessionSpent,
  discardChunkSession,
  type IncomingPiece,
} from './sessions.ts';
import { offlineStore, setPartialSink, setPauseReadSink } from './slots.ts';
import { uploadsInFlightNow } from './upload-queue.ts';

const api = useLocalApi();

/** Too large for the recogniser client to send twice. Its first byte says which piece it is. */
const audioOf = (index: number) => new Uint8Array(100 * 1024).fill(index);
const REJECTED = { status: 400 };

let id: string;
let answers: (string | ScriptedReply)[];
let partials: string[];
const store = {
  registerOfflineSession: vi.fn(),
  noteGoodPiece: vi.fn(),
  noteFailedPiece: vi.fn(),
  resolveFailedPiece: vi.fn(),
  forgetDraft: vi.fn(),
};

beforeEach(() => {
  vi.clearAllMocks();
  id = randomUUID();
  answers = [];
  partials = [];
  api().provider.speech.always(({ audio }) => answers[audio[0] ?? -1] ?? REJECTED);
  onTestFinished(offlineStore.fill(store));
  onTestFinished(setPartialSink((_, text) => partials.push(text)));
  beginChunkSession(id);
});

afterEach(() => {
  abortChunkSession(id);
  return stopTranscription();
});

function send(index: number, more: Partial<IncomingPiece> = {}): boolean {
  const piece = {
    index,
    audio: audioOf(index),
    mimeType: 'audio/webm',
    durationMs: 5000,
    hardCut: true,
    asrPrompt: '',
    overlapMs: 1500,
  };
  return acceptChunk(id, getSettings(), { ...piece, ...more });
}

const uploadsDone = () => expect.poll(uploadsInFlightNow).toBe(0);

async function say(
  index: number,
  answer: string | ScriptedReply,
  more?: Partial<IncomingPiece>,
): Promise<void> {
  answers[index] = answer;
  send(index, more);
  await uploadsDone();
}

it('gives the exact text of five overlapping pieces, answered out of order, one failing once', async () => {
  const texts = [
    'We met the supplier on Monday and agreed',
    'Monday and agreed on a price for the new',
    'For the new desks, which should arrive in about',
    'arrive in about three weeks unless customs holds',
    'customs holds them at the port again.',
  ];
  const first = Promise.withResolvers<void>();
  const second = Promise.withResolvers<void>();
  answers = [
    { text: texts[0], after: first.promise },
    { text: texts[1], after: second.promise },
    REJECTED,
    ...texts.slice(3),
  ];
  for (const index of texts.keys()) send(index);
  expect(uploadsInFlightNow()).toBe(3);

  const landed = () => store.noteGoodPiece.mock.calls.map(([, { index }]): unknown => index);
  await expect.poll(landed).toEqual([3, 4]);
  second.resolve();
  await expect.poll(landed).toEqual([3, 4, 1]);
  expect(partials).toEqual([]);
  first.resolve();
  await uploadsDone();
  expect(partials).toEqual(['We met the supplier on Monday and agreed on a price for the new']);
  expect(store.noteFailedPiece).toHaveBeenCalledOnce();

  answers[2] = texts[2] ?? '';
  expect(await finishChunkSession(id, null)).toMatchObject({
    text: 'We met the supplier on Monday and agreed on a price for the new desks, which should arrive in about three weeks unless customs holds them at the port again.',
    pieces: 5,
    merged: 4,
    missing: [],
  });
  expect(store.resolveFailedPiece).toHaveBeenCalledWith(id, {
    index: 2,
    text: texts[2],
    hardCut: true,
    overlapMs: 1500,
  });
  expect(api().provider.chat.calls).toEqual([]);
});

describe('a piece', () => {
  it('that fails twice is missing, and its audio is kept', async () => {
    await say(0, REJECTED);
    expect(await finishChunkSession(id, null)).toMatchObject({ text: '', pieces: 0, missing: [0] });
    expect(store.noteFailedPiece).toHaveBeenCalledTimes(2);
  });

  it('that is silent at the release is sent again; if it is then empty, its audio is kept', async () => {
    answers = [{ ending: 'stall' }, { ending: 'stall' }];
    const lines = consoleLines();
    send(0);
    send(1);
    const finished = finishChunkSession(id, { index: 2, text: 'The end.', hardCut: false });
    await expect.poll(() => api().provider.speech.calls.length).toBeGreaterThanOrEqual(2);
    answers = ['The start.', ''];
    const result = await finished;
    expect(result?.text).toBe('The start. The end.');
    expect(lines.join('\n')).toContain('2 piece(s) did not come back');
    expect(result?.missing).toEqual([1]);
    expect(store.noteFailedPiece.mock.calls.map(([, { index }]): unknown => index)).toEqual([1]);
  });

  it('without speech leaves no hole in the running text', async () => {
    await say(0, 'Good morning.');
    await say(1, '');
    await say(2, 'You');
    await say(3, 'Thank you.');
    expect(partials.at(-1)).toBe('Good morning. Thank you.');
    expect(await finishChunkSession(id, null)).toMatchObject({ pieces: 2, missing: [] });
  });

  it('settles the language only when it is long enough', async () => {
    await say(0, 'Good morning to all of you.', { durationMs: 2999 });
    expect(chunkSessionLanguage(id)).toBeNull();
    await say(1, 'Let us begin with the budget.');
    expect(chunkSessionLanguage(id)).toBe('en');
  });
});

describe('a pause read', () => {
  const PAUSE = { speculative: true, hardCut: false };

  it('is the last piece when the release sends none', async () => {
    const sink = vi.fn();
    onTestFinished(setPauseReadSink(sink));
    await say(0, 'Good morning.');
    expect(send(0, PAUSE)).toBe(false);
    answers[1] = 'Let us begin.';
    expect(send(1, PAUSE)).toBe(true);
    expect((await finishChunkSession(id, null))?.text).toBe('Good morning. Let us begin.');
    expect(sink).toHaveBeenCalledOnce();
  });

  it('gives way to the release’s own piece', async () => {
    await say(0, 'Let us', PAUSE);
    expect((await finishChunkSession(id, { index: 0, text: 'Shall we begin?', hardCut: false }))?.text).toBe(
      'Shall we begin?',
    );
  });

  it('is retried with the others when it failed', async () => {
    await say(0, REJECTED, PAUSE);
    answers[0] = 'Let us begin.';
    expect(await finishChunkSession(id, null)).toMatchObject({ text: 'Let us begin.', missing: [] });
  });

  it('never joins a queue', () => {
    answers = Array.from({ length: 4 }, () => ({ ending: 'stall' }));
    for (const index of answers.keys()) send(index);
    expect(send(4, PAUSE)).toBe(false);
  });
});

describe('while the user talks', () => {
  const LEFT =
    'We met the supplier on Monday and agreed on a price for the new desks. Next week the whole team will sit down together and read the quar';
  const RIGHT = 'quarterly report line by line so that nobody is surprised at the yearly meeting. After that';
  const healed = (text: string) => text.replace('quar quarterly', 'quarterly');

  it('a broken seam is repaired once, and the early clean-up waits for it', async () => {
    const repair = Promise.withResolvers<void>();
    api().provider.chat.always(({ user }) => ({ text: healed(user.slice(9, -3)), after: repair.promise }));
    const cleaner = vi.fn<EarlyCleaner>((text) => Promise.resolve(text.toUpperCase()));
    beginChunkSession(id, cleaner);
    await say(0, LEFT);
    await say(1, RIGHT);
    expect(cleaner).toHaveBeenCalledOnce();
    repair.resolve();
    await expect.poll(() => cleaner.mock.calls.length).toBe(2);

    const text = healed(`${LEFT} ${RIGHT}`);
    const raw = text.replace(' After that', '');
    expect(await finishChunkSession(id, null)).toMatchObject({
      text,
      needsHealing: false,
      cleaned: { raw, cleaned: raw.toUpperCase(), polished: false },
    });
    expect(api().provider.chat.calls).toHaveLength(1);
  });

  it('a repair and a pass that stay silent are given up at the release', async () => {
    api().provider.chat.always({ ending: 'stall' });
    const cleaner = vi.fn<EarlyCleaner>(() => new Promise(() => {}));
    beginChunkSession(id, cleaner);
    await say(0, LEFT);
    expect(await finishChunkSession(id, { index: 1, text: RIGHT, hardCut: true })).toMatchObject({
      text: `${LEFT} ${RIGHT}`,
      cleaned: null,
    });
    expect(cleaner.mock.calls[0]?.[1].aborted).toBe(true);
    await expect.poll(() => api().provider.chat.calls.every(({ aborted }) => aborted)).toBe(true);
  });

  it('only new text is checked, and a clean-up that lost half its slice is dropped', async () => {
    const sentences = (topic: string) =>
      Array.from({ length: 14 }, (_, at) => `Item ${at} of the ${topic} needs another careful look.`).join(
        ' ',
      );
    const checker = vi.fn<EarlyChecker>((text) => Promise.resolve([{ heard: text.slice(0, 7), meant: 'x' }]));
    beginChunkSession(id, () => Promise.resolve('Short.'), checker);
    await say(0, sentences('budget'), { hardCut: false });
    await say(1, sentences('roadmap'), { hardCut: false });
    expect(await finishChunkSession(id, null)).toMatchObject({
      cleaned: null,
      checked: { found: [{ heard: 'Item 0 ' }, { heard: 'Item 13' }] },
    });
  });
});

describe('a session', () => {
  it('that was discarded hangs up, and cannot be opened again', async () => {
    answers[0] = { ending: 'stall' };
    send(0);
    await expect.poll(() => api().provider.speech.calls).toHaveLength(1);
    discardChunkSession(id);
    await expect.poll(() => api().provider.speech.calls[0]?.aborted).toBe(true);
    beginChunkSession(id);
    expect([send(1), await finishChunkSession(id, null)]).toEqual([false, null]);
    expect(store.forgetDraft).toHaveBeenCalledWith(id);
    expect(store.noteFailedPiece).not.toHaveBeenCalled();
  });

  it('is spent until 64 others have ended', async () => {
    expect(await finishChunkSession(id, null)).toBeNull();
    for (let other = 0; other < 63; other++) abortChunkSession(`${id}-${other}`);
    expect(chunkSessionSpent(id)).toBe(true);
    abortChunkSession(`${id}-last`);
    expect(chunkSessionSpent(id)).toBe(false);
  });

  it('is dropped as stale when another begins much later', () => {
    vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 11 * MINUTE_MS);
    beginChunkSession('later');
    abortChunkSession('later');
    expect([chunkSessionExists(id), chunkSessionSpent(id)]).toEqual([false, false]);
  });
});
