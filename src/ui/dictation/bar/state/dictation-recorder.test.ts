import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { buildPageBridge } from '../../../../shared/bridge/page-bridge.ts';
import type { DeliveryResult } from '../../../../shared/focus/delivery.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import type { BarMessage } from './bar-messages.ts';
import { statusText } from './bar-view.ts';
import { DictationRecorder } from './dictation-recorder.ts';
import type { RecordingEvents, RecordingOutcome } from '../recorder/recording.ts';
import { barSkinVars } from '../skins.ts';

const START = { kind: 'push-start' } as const;
const STOP = { kind: 'push-stop' } as const;
const SPEECH: RecordingOutcome = {
  kind: 'speech',
  final: { audio: Uint8Array.of(1) },
  whole: { mimeType: 'audio/webm', durationMs: 900, audio: async () => Uint8Array.of(1, 2) },
};

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.spyOn(console, 'error').mockReturnValue();
});
afterEach(() => vi.useRealTimers());

function setUp({ outcome = SPEECH, showsAtRest = true, opens = true, endsLate = false } = {}) {
  const calls: string[] = [];
  const answers: Record<string, () => unknown> = {};
  /** Of the latest recording. */
  const microphone: Partial<RecordingEvents> = {};
  /** Of each recording that ends late. */
  const end: ((ending?: RecordingOutcome) => void)[] = [];
  const recorder = new DictationRecorder({
    bridge: buildPageBridge({
      async call(channel, [first]) {
        calls.push(typeof first === 'boolean' ? `${channel} ${first}` : channel);
        return answers[channel]?.();
      },
      send: () => {},
      subscribe: () => () => {},
    }),
    newRecording() {
      const { promise, resolve } = Promise.withResolvers<RecordingOutcome>();
      const run = (events: RecordingEvents) => {
        Object.assign(microphone, events);
        if (opens) events.onRunning();
        return promise;
      };
      const stop = () => {
        if (endsLate) end.push((ending = outcome) => resolve(ending));
        else resolve(outcome);
      };
      return { run, level: () => 0, stop, drop: () => resolve({ kind: 'dropped' }) };
    },
    samplesFor: async () => undefined,
    playCue: () => {},
    translate: fillPlaceholders,
    showsAtRest: () => showsAtRest,
  });
  const shown = () => `${recorder.snapshot().state}: ${statusText(recorder.snapshot(), fillPlaceholders)}`;
  /** Answers what the bar then shows. */
  async function tell(...messages: BarMessage[]): Promise<string> {
    for (const message of messages) {
      recorder.receive(message);
      await vi.advanceTimersByTimeAsync(0);
    }
    await vi.advanceTimersByTimeAsync(0);
    return shown();
  }
  return { recorder, calls, answers, microphone, end, shown, tell };
}

const final = (text: string): BarMessage => ({ kind: 'final', text });
const notice: BarMessage = { kind: 'notice', text: 'Mind this.' };
const delivered = (result: Partial<DeliveryResult>): BarMessage => ({
  kind: 'insert-result',
  result: { ok: true, method: 'paste', clipboardOnly: false, clipboardRestored: false, ms: 1, ...result },
});

it.each<[BarMessage[], string, number]>([
  [[final(' two  words ')], 'done: Typed 2 words', 1100],
  [[final('one'), delivered({})], 'done: Typed 1 word', 1100],
  [[final(''), delivered({ ok: false, reason: 'empty' })], 'done: Done', 1100],
  [[{ kind: 'final', text: '', done: 'Reminder set for 18:00' }], 'done: Reminder set for 18:00', 4500],
  [[final('one'), notice], 'done: Mind this.', 4500],
  [[notice, final('one'), delivered({})], 'done: Mind this.', 4500],
  [[notice, final('one'), delivered({ clipboardOnly: true })], "done: Mind this. · Couldn't type it", 4980],
  [[notice, final('')], 'error: Mind this.', 2600],
  [[{ kind: 'notice', text: 'Read me. '.repeat(10) }, final('one')], 'done: Read me.', 5400],
  [[final(''), notice], 'error: Mind this.', 2600],
  [[{ kind: 'status', status: { text: 'Saved.', phase: 'done' } }], 'done: Saved.', 2600],
  [[final('one'), delivered({ clipboardOnly: true })], "done: Couldn't type it here", 4500],
  [
    [final('one'), delivered({ ok: false, method: 'none', clipboardOnly: true, error: 'no keys' })],
    "done: Couldn't type it here — it's on your clipboard.",
    4500,
  ],
  [[delivered({ ok: false, method: 'none', error: 'Sign in first.' })], 'error: Sign in first.', 2600],
  [[delivered({ offerPaste: true, method: 'held' })], 'done: No text box was selected', 20_000],
  [[delivered({ offerPaste: true })], "done: Didn't land?", 20_000],
])('%j shows "%s" for %i ms', async (messages, expected, ms) => {
  const { tell, shown, calls } = setUp();
  await tell(START, STOP, ...messages);
  vi.advanceTimersByTime(ms - 1);
  expect(shown()).toContain(expected);
  vi.advanceTimersByTime(1);
  expect([shown(), calls.at(-1)]).toEqual(['idle: ', 'pill:set-active false']);
});

it.each([
  [{}, false],
  [{ offerPaste: true }, false],
  [{ offerPaste: true, method: 'held', clipboardOnly: true }, true],
  [{ clipboardOnly: true }, true],
])('after %j the words are only on the clipboard: %s', async (result, isOnClipboard) => {
  const { recorder, tell } = setUp();
  await tell(START, STOP, final('one'), delivered(result));
  expect(recorder.snapshot().isOnClipboard).toBe(isOnClipboard);
  await tell(START);
  expect(recorder.snapshot().isOnClipboard).toBe(false);
});

it.each([
  [START, STOP, 'listening'],
  [{ kind: 'hf-start' }, { kind: 'hf-stop' }, 'handsfree'],
] as const)('a key ends what a click has just begun to record: %j', async (start, stop, state) => {
  const { recorder, microphone, tell, calls } = setUp({ opens: false });
  recorder.start();
  expect(await tell(start)).toBe(`${state}: 00:00`);
  microphone.onRunning?.();
  expect(await tell(stop)).toContain('processing');
  expect(calls.filter((call) => call === 'recording:stop')).toHaveLength(1);
});

it('says what becomes of the words, until the next dictation', async () => {
  const { recorder, tell } = setUp();
  const purpose = () => recorder.snapshot().purpose;
  expect(await tell({ kind: 'push-start', purpose: 'command' }, STOP)).toBe('processing: Changing the text');
  expect(await tell(final('a shorter text'))).toBe('done: Changed the text');
  expect(await tell(START, STOP)).toBe('processing: Writing it down');
  // It was a voice command, and no text.
  await tell({ kind: 'final', text: '', done: 'Opened YouTube' });
  expect(purpose()).toBeNull();
  const song: BarMessage = { kind: 'status', status: { text: 'Putting on Fairuz', phase: 'working' } };
  expect(await tell(song)).toBe('processing: Putting on Fairuz');
});

it('goes on recording through news of earlier dictations, and tells it at once and at the end', async () => {
  const { recorder, tell, calls, shown } = setUp();
  const failed: BarMessage = { kind: 'status', status: { text: 'That failed.', phase: 'failed' } };
  await tell(START, notice, final('late'), failed, delivered({ ok: false }));
  expect(recorder.snapshot().message).toBe('That failed.');
  vi.advanceTimersByTime(75_000);
  expect(shown()).toBe('listening: 01:15');
  await tell(STOP);
  expect(calls.slice(-2)).toEqual(['recording:stop', 'recording:setActive false']);
  expect(await tell(final('two words'))).toBe('done: Mind this. · That failed.');
  expect(await tell(START, STOP, final('two words'))).toBe('done: Typed 2 words');
  // The next was already waiting to be written.
  expect(await tell(START, STOP, failed, { kind: 'finalizing' }, final('two words'))).toBe(
    'done: That failed.',
  );
});

it.each<[string, BarMessage, RecordingOutcome]>([
  ['is cancelled', { kind: 'cancel' }, SPEECH],
  ['holds nothing', STOP, { kind: 'silence' }],
])('tells it too when the next dictation %s', async (_how, ending, outcome) => {
  const { tell, calls } = setUp({ outcome, showsAtRest: false });
  expect(await tell(START, notice, ending)).toBe('error: Mind this.');
  expect(calls.slice(-2)).toEqual(['recording:setActive false', 'pill:set-active true']);
});

it('does not let the answer to a cancelled dictation end the next one', async () => {
  const { recorder, tell, calls, answers } = setUp();
  const answer = Promise.withResolvers<undefined>();
  answers['recording:stop'] = () => answer.promise;
  await tell(START, STOP);
  recorder.cancel();
  expect(calls.slice(-3)).toEqual(['recording:cancel', 'recording:setActive false', 'pill:set-active false']);
  await tell(START);
  answer.reject(new Error('too late'));
  expect(await tell({ kind: 'hf-upgrade' })).toBe('handsfree: 00:00');
  expect(calls.at(-1)).not.toBe('recording:setActive false');
});

it.each([
  [true, 'idle: ', 'pill:set-active false'],
  [false, 'error: Microphone unavailable', 'pill:set-active true'],
])('after a reset with the microphone open: %s, it shows "%s"', async (opens, expected, lastCall) => {
  const { tell, calls } = setUp({ opens, showsAtRest: false });
  expect(await tell(START, { kind: 'reset' })).toBe(expected);
  expect(calls.slice(-2)).toEqual(['recording:setActive false', lastCall]);
  expect(await tell(START)).toBe('listening: 00:00');
});

it.each([
  [START, STOP, 'listening'],
  [{ kind: 'hf-start' }, { kind: 'hf-stop' }, 'handsfree'],
] as const)(
  'records while the last words are being written, and loses neither: %j',
  async (start, stop, state) => {
    const { tell, calls, answers, shown } = setUp();
    const answer = Promise.withResolvers<undefined>();
    answers['recording:stop'] = () => answer.promise;
    await tell(START);
    expect(await tell(STOP, start)).toBe(`${state}: 00:00`);
    answer.resolve(undefined);
    expect(await tell(final('the last words'))).toBe(`${state}: 00:00`);
    expect(calls).not.toContain('recording:setActive false');
    await tell(stop);
    expect(calls.filter((call) => call === 'recording:stop')).toHaveLength(2);
    expect(shown()).toContain('processing');
  },
);

describe('while the last recording is still being ended', () => {
  const started = 'recording:setActive true';
  const inOrder = (calls: string[]) => calls.filter((call) => [started, 'recording:stop'].includes(call));

  it('records the next ones, and hands them in one after another', async () => {
    const { tell, calls, end } = setUp({ endsLate: true });
    expect(await tell(START, STOP, START)).toBe('listening: 00:00');
    await tell(STOP, START, STOP);
    end[1]?.();
    end[2]?.({ kind: 'silence' });
    await tell();
    expect(inOrder(calls)).toEqual([started]);
    end[0]?.();
    await tell();
    expect(inOrder(calls)).toEqual([started, 'recording:stop', started, 'recording:stop', started]);
    expect(calls.filter((call) => call === 'recording:setActive false')).toHaveLength(1);
  });

  it('does not wait for one whose microphone never opened', async () => {
    const { microphone, tell, calls } = setUp({ opens: false, endsLate: true });
    await tell(START, STOP, START);
    microphone.onRunning?.();
    await tell();
    expect(inOrder(calls)).toEqual([started]);
  });

  it('a cancel is for the next one only', async () => {
    const { tell, calls, end } = setUp({ endsLate: true });
    await tell(START, STOP, START, { kind: 'cancel' });
    expect(calls).not.toContain('recording:setActive false');
    end[0]?.();
    await tell();
    expect(inOrder(calls)).toEqual([started, 'recording:stop']);
    expect(calls).not.toContain('recording:cancel');
    expect(calls).toContain('recording:setActive false');
  });

  it('says that it held no sound, and what its microphone lacked', async () => {
    const { recorder, microphone, tell, end } = setUp({ endsLate: true });
    await tell(START);
    microphone.onLost?.();
    await tell(START);
    expect(recorder.snapshot()).toMatchObject({
      state: 'listening',
      message: 'The microphone was disconnected',
    });
    end[0]?.({ kind: 'no-audio' });
    await tell();
    expect(recorder.snapshot().message).toMatch(/^No audio was captured/);
    await tell(STOP);
    end[1]?.();
    await tell();
    expect(await tell(final('one'))).toMatch(/disconnected · No audio was captured/);
  });
});

it('frees itself when the send fails or nothing comes back', async () => {
  const { tell, answers, shown } = setUp();
  answers['recording:stop'] = () => Promise.reject(new Error('The line is down.'));
  expect(await tell(START, STOP)).toBe('error: The line is down.');
  answers['recording:stop'] = () => new Promise(() => {});
  await tell(START, STOP);
  vi.advanceTimersByTime(90_000);
  expect(shown()).toContain('error: That dictation did not come back.');
  expect(await tell(START)).toBe('listening: 00:00');
});

it('keeps a bar that hides at rest on the screen for its error', async () => {
  const { tell, calls } = setUp({ outcome: { kind: 'no-audio' }, showsAtRest: false });
  expect(await tell(START, STOP)).toContain('error: No audio was captured');
  expect(calls.slice(-2)).toEqual(['recording:setActive false', 'pill:set-active true']);
});

it('says at once that its microphone is gone, types what it heard, and says so again at the end', async () => {
  const { microphone, tell, calls, recorder } = setUp();
  await tell(START);
  microphone.onLost?.();
  expect(recorder.snapshot()).toMatchObject({
    state: 'processing',
    message: 'The microphone was disconnected',
  });
  expect(await tell(STOP, { kind: 'finalizing' }, final('one'))).toBe(
    'done: The microphone was disconnected',
  );
  expect(calls.filter((call) => call === 'recording:stop')).toHaveLength(1);
  expect(await tell(START, STOP, final('one'))).toBe('done: Typed 1 word');
});

it('does not end in silence over a microphone that is muted', async () => {
  const { microphone, tell, recorder } = setUp({ outcome: { kind: 'silence' } });
  await tell(START);
  microphone.onMuted?.(true);
  expect(recorder.snapshot()).toMatchObject({ state: 'listening', message: 'The microphone is muted' });
  expect(await tell(STOP)).toBe('error: The microphone is muted');
  await tell(START);
  microphone.onMuted?.(true);
  microphone.onMuted?.(false);
  expect(await tell(STOP)).toBe('idle: ');
});

it('names a microphone that gave no sound at all', async () => {
  const { tell } = setUp({ outcome: { kind: 'silence', deadMicrophone: 'USB Headset' } });
  expect(await tell(START, STOP)).toContain('error: No sound came from “USB Headset”');
});

it('rests after a Paste that landed, and reports a re-transcription that failed', async () => {
  const { recorder, tell, answers, calls } = setUp();
  answers['transcript:paste-held'] = () => ({ ok: true, clipboardOnly: false });
  await tell(START, STOP, delivered({ offerPaste: true }));
  recorder.pasteHeld();
  await vi.advanceTimersByTimeAsync(0);
  expect(await tell()).toBe('idle: ');

  answers['recording:stop'] = () => Promise.reject(new Error('no'));
  recorder.redictate('ar');
  await vi.advanceTimersByTimeAsync(0);
  expect(await tell()).toBe('error: Could not transcribe that again.');
  expect(calls).not.toContain('settings:language-correction');
});

it('gives each skin readable ink on its done colour, and an unknown one graphite', () => {
  expect(barSkinVars('paper')).toMatchObject({ '--bar-on-done': '#f4fffa', '--bar-ink-rgb': '29, 32, 35' });
  expect(barSkinVars('neon')).toMatchObject({ '--bar-on-done': '#04241a', '--bar-graphite': '#1d2023' });
});
