import { afterEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { AUDIO_TYPE, audioOf } from '../../../../test/support/dictation/dictation-road.ts';
import { useDictation } from '../../../../test/support/dictation/use-dictation.ts';
import { GARBLED } from '../../../../test/support/helper-peer/helper-peer.ts';
import { NOTEPAD, USUAL_REPLIES } from '../../../../test/support/helper-peer/usual-replies.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { forgetCredentials } from '../../core/account/credentials.ts';
import { dictationInFlight, isDictating } from '../../core/lifecycle/activity.ts';
import { setAppLocked } from '../../core/lifecycle/app-lock.ts';
import { mainWindow } from '../../core/windows/main-window.ts';
import { holdText } from '../../shell/delivery/held-text.ts';
import { watchForSleep } from '../register.ts';
import { spokenBranches, voiceCoding } from '../slots.ts';
import { cancelActiveRecording } from './endings.ts';
import { captureFocusContext } from './focus-capture.ts';
import { startHandsFree, stopHandsFree, upgradeToHandsFree } from './hands-free.ts';
import { noteKeyPressed, noteKeyReleased, quilletKeyPressed } from './purpose-keys.ts';
import { startCommandDictation, startDictation, stopDictation, toggleDictation } from './start-stop.ts';
import { dictationState } from './state.ts';

const road = useDictation();

afterEach(() => void vi.useRealTimers());

const toldBar = () =>
  road()
    .bar.sent.map(({ channel }) => channel)
    .filter((channel) => channel.startsWith('recording:'))
    .map((channel) => channel.replace('recording:', ''));

const fakeTimers = () => vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
const pressedAgo = (ms: number) => ({ downAt: Date.now() - ms, lastAt: Date.now() });

function withNotesAndVoiceCoding(): { armed: boolean } {
  const key = { armed: false };
  onTestFinished(spokenBranches.fill('note', () => ({})));
  onTestFinished(
    voiceCoding.fill({
      armQuilletKey: () => (key.armed = true),
      disarmQuilletKey: () => (key.armed = false),
      quilletKeyArmed: () => key.armed,
      quilletContext: () => null,
      normalizeQuilletCue: (text) => text,
      projectFileNames: async () => [],
    }),
  );
  return key;
}

test('a shut gate opens the main window and starts nothing', () => {
  forgetCredentials();
  expect(toggleDictation()).toBe('refused');
  expect(mainWindow()).toBeUndefined();
  startDictation();
  startHandsFree();
  expect(mainWindow()).toBeDefined();
  expect([dictationInFlight(), toldBar()]).toEqual([false, []]);
});

test('a required update is named when the key is pressed, since the bar is hidden', () => {
  setAppLocked(true);
  onTestFinished(() => setAppLocked(false));
  startDictation();
  expect(road().api.host.notifications.shown).toMatchObject([{ title: 'Update Dorvane to continue' }]);
  expect(dictationInFlight()).toBe(false);
});

test('a dictation ends before the computer sleeps, since nobody sees the key let go', async () => {
  watchForSleep();
  const { power } = road().api.host;
  power.events.emit('suspend');
  await road().begin();
  power.events.emit('suspend');
  expect(toldBar().at(-1)).toBe('push-stop');
  await road().recording.setActive(false);
  startHandsFree();
  power.events.emit('lock-screen');
  expect(toldBar().at(-1)).toBe('hf-stop');
});

test('the bar shows from the start of a dictation until its recorder has stopped', async () => {
  await road().begin();
  expect(road().bar.isVisible()).toBe(true);
  road().configure({ showBarAlways: false });
  await road().recording.setActive(false);
  expect([dictationInFlight(), road().bar.isVisible()]).toEqual([false, false]);
});

describe('a silent recorder does not block the key', () => {
  test('when it never starts', () => {
    fakeTimers();
    startDictation();
    vi.advanceTimersByTime(5999);
    expect(dictationInFlight()).toBe(true);
    vi.advanceTimersByTime(1);
    expect([dictationInFlight(), toldBar()]).toEqual([false, ['push-start', 'reset']]);
  });

  test('when it never answers the stop', async () => {
    fakeTimers();
    await road().begin();
    vi.advanceTimersByTime(MINUTE_MS);
    stopDictation();
    vi.advanceTimersByTime(9999);
    expect(dictationInFlight()).toBe(true);
    vi.advanceTimersByTime(1);
    expect([dictationInFlight(), toldBar()]).toEqual([false, ['push-start', 'push-stop', 'reset']]);
  });

  test('when its page crashes', async () => {
    await road().begin(startHandsFree);
    road().bar.crash();
    expect(dictationInFlight()).toBe(false);
  });
});

describe('hands-free', () => {
  test('warns and stops, counting from the upgrade', async () => {
    fakeTimers();
    await road().begin();
    vi.advanceTimersByTime(5 * MINUTE_MS);
    upgradeToHandsFree();
    vi.advanceTimersByTime(19 * MINUTE_MS - 1);
    expect(toldBar()).toEqual(['push-start', 'hf-upgrade']);
    vi.advanceTimersByTime(MINUTE_MS + 1);
    expect(toldBar()).toEqual(['push-start', 'hf-upgrade', 'hf-warning', 'hf-stop']);
  });

  test('ends when the bar ends the recording by itself', async () => {
    await road().dictate('We are done here.', startHandsFree);
    expect(dictationInFlight()).toBe(false);
  });

  test('is cancelled before it is stopped, so that the bar hands nothing in', async () => {
    await road().begin(startHandsFree);
    cancelActiveRecording();
    expect(toldBar()).toEqual(['hf-start', 'cancel', 'hf-stop']);
  });
});

describe('while the last words are being written', () => {
  const FIRST = 1;
  const SECOND = 2;

  /** The recogniser hears the first recording only when `hear` is called. */
  async function writeLate() {
    const { promise: heard, resolve: hear } = Promise.withResolvers<void>();
    const { speech } = road().api.provider;
    speech.always(({ audio }) =>
      audio[0] === FIRST ? { text: 'These came first', after: heard } : 'These came next',
    );
    await road().begin();
    stopDictation();
    const written = handIn(FIRST);
    await vi.waitUntil(() => speech.calls.length > 0);
    return { hear, written };
  }

  const handIn = (label: number) => road().recording.stop(audioOf(5000, label), AUDIO_TYPE, 5000);

  test.each([
    ['the dictation key', 'push-start', toggleDictation, toggleDictation],
    ['hands-free', 'hf-start', upgradeToHandsFree, () => stopHandsFree('in a test')],
    ['the bar', 'push-stop', () => {}, stopDictation],
  ])('%s begins the next dictation, which is written after them', async (_way, told, start, stop) => {
    const { hear, written } = await writeLate();
    start();
    expect(toldBar().at(-1)).toBe(told);
    await road().recording.setActive(true);
    expect(isDictating()).toBe(true);
    stop();
    const next = handIn(SECOND);
    await vi.waitUntil(() => road().api.provider.speech.calls.some(({ audio }) => audio[0] === SECOND));
    hear();
    await Promise.all([written, next]);
    expect(road().pasted.map((text) => text.trim())).toEqual(['These came first', 'These came next']);
  });

  test('a cancel is for the next dictation, and leaves them alone', async () => {
    const { hear, written } = await writeLate();
    await road().begin();
    cancelActiveRecording();
    hear();
    await written;
    expect(road().pasted).toEqual(['These came first']);
  });

  test('a cancel before the last recording is handed in leaves that alone too', async () => {
    withNotesAndVoiceCoding();
    await road().begin(() => noteKeyPressed('quick'));
    stopDictation();
    startDictation();
    cancelActiveRecording();
    expect([isDictating(), dictationState.stoppedRequests.map(({ noteKind }) => noteKind)]).toEqual([
      false,
      ['quick'],
    ]);
    await handIn(FIRST);
    expect(road().pasted).toEqual([]);
  });

  test('five in a row are written in their order, without one that is cancelled and one that fails', async () => {
    const words = [
      '',
      'One came back last',
      'Two is cancelled',
      'Three fails',
      'Four is here',
      'Five is here',
    ];
    const replies = words.map(() => Promise.withResolvers<void>());
    const { speech } = road().api.provider;
    speech.always(({ audio }) => {
      const label = audio[0] ?? 0;
      return label === 3 ? { status: 400 } : { text: words[label] ?? '', after: replies[label]?.promise };
    });
    const written: Promise<unknown>[] = [];
    for (const label of [1, 2, 3, 4, 5]) {
      await road().begin();
      stopDictation();
      written.push(handIn(label));
      if (label === 2) cancelActiveRecording();
    }
    for (const label of [5, 4, 2, 1]) {
      await vi.waitUntil(() => label === 2 || speech.calls.some(({ audio }) => audio[0] === label));
      replies[label]?.resolve();
    }
    await Promise.all(written);
    expect(road().pasted.map((text) => text.trim())).toEqual([words[1], words[4], words[5]]);
    expect([isDictating(), dictationState.activeTranscription]).toEqual([false, null]);
  });

  test('each recording is what its key asked for, though none is handed in before the next is over', async () => {
    withNotesAndVoiceCoding();
    const { speech } = road().api.provider;
    speech.always(({ audio }) => (audio[0] === FIRST ? 'These are typed' : 'This is a note'));
    await road().begin();
    stopDictation();
    noteKeyPressed('quick');
    stopDictation();
    startDictation();
    stopDictation();
    const typed = handIn(FIRST);
    await road().recording.setActive(true, 2);
    const noted = handIn(SECOND);
    await road().recording.setActive(true, 3);
    await Promise.all([typed, noted, handIn(FIRST)]);
    expect(road().pasted.map((text) => text.trim())).toEqual(['These are typed', 'These are typed']);
    expect(dictationState.stoppedRequests).toEqual([]);
  });

  test('the next press begins a dictation as soon as a click has ended the last one', async () => {
    await road().recording.setActive(true);
    expect(isDictating()).toBe(true);
    await road().recording.finished();
    toggleDictation();
    expect([toldBar(), isDictating()]).toEqual([['push-start'], true]);
    // The bar had not heard of that press yet.
    await road().recording.finished(0);
    expect(isDictating()).toBe(true);
  });

  test('sleep ends the next dictation too, and both are written', async () => {
    watchForSleep();
    const { hear, written } = await writeLate();
    await road().begin();
    road().api.host.power.events.emit('suspend');
    expect(toldBar().at(-1)).toBe('push-stop');
    const next = handIn(SECOND);
    hear();
    await Promise.all([written, next]);
    expect(road().pasted.map((text) => text.trim())).toEqual(['These came first', 'These came next']);
  });

  test('the user learns where they are when they could not be typed', async () => {
    road().peer.always('pasteinto', GARBLED);
    const { hear, written } = await writeLate();
    await road().begin();
    hear();
    await written;
    expect(road().notices()).toEqual(['Earlier words were not typed. See Home.']);
    expect(road().bar.payloads('transcript:insert-result')).toEqual([]);
    await road().finish();
    expect(road().bar.payloads('transcript:insert-result')).toMatchObject([{ clipboardOnly: true }]);
  });

  test('a note begins before the last recording is handed in, which is none', async () => {
    withNotesAndVoiceCoding();
    road().api.provider.speech.always('These are typed');
    await road().begin();
    stopDictation();
    noteKeyPressed('quick');
    await handIn(FIRST);
    expect([road().pasted, dictationState.noteModeActive]).toEqual([['These are typed'], 'quick']);
    await road().recording.setActive(true);
    await road().finish();
    expect(road().pasted).toHaveLength(1);
  });
});

test('the end of a recording leaves the next one alone, of which the bar had not heard yet', async () => {
  await road().begin();
  const heard = dictationState.requests;
  stopDictation();
  startHandsFree();
  await road().recording.setActive(false, heard);
  expect(dictationState.handsFreeActive).toBe(true);
  await road().recording.setActive(true);
  await road().recording.setActive(false, dictationState.requests);
  expect(dictationState.handsFreeActive).toBe(false);
});

test("the bar's own cancel is not sent back to it", async () => {
  await road().begin();
  await road().recording.cancel();
  expect([dictationInFlight(), toldBar()]).toEqual([false, ['push-start']]);
});

describe('keys with a purpose', () => {
  test('do nothing while nobody would carry that purpose out', () => {
    noteKeyPressed('quick');
    quilletKeyPressed();
    startCommandDictation();
    expect(toldBar()).toEqual([]);
  });

  test('a tapped note key latches until it is pressed again, and other keys are ignored meanwhile', () => {
    withNotesAndVoiceCoding();
    noteKeyPressed('meeting');
    noteKeyReleased(pressedAgo(100), 'meeting');
    noteKeyPressed('quick');
    quilletKeyPressed();
    expect(toldBar()).toEqual(['push-start']);
    noteKeyPressed('meeting');
    expect(toldBar()).toEqual(['push-start', 'push-stop']);
  });

  test('a held note key finishes when it is let go', () => {
    withNotesAndVoiceCoding();
    noteKeyPressed('quick');
    noteKeyReleased(pressedAgo(700), 'quick');
    expect(toldBar()).toEqual(['push-start', 'push-stop']);
  });

  test('a recorder that gives up leaves the next dictation an ordinary one', async () => {
    const key = withNotesAndVoiceCoding();
    for (const press of [quilletKeyPressed, () => noteKeyPressed('quick')]) {
      await road().begin(press);
      expect(key.armed || dictationState.noteModeActive).toBeTruthy();
      await road().recording.setActive(false);
    }
    await road().dictate('This is for the editor.');
    expect([key.armed, road().pasted.length]).toEqual([false, 1]);
  });
});

describe('the focus', () => {
  test('is not read with context awareness off', async () => {
    road().configure({ contextAwareness: false });
    expect(await captureFocusContext()).toEqual({ focus: null, target: null });
    expect(road().peer.sent('ctx')).toEqual([]);
  });

  test('in our own window goes back to the last other program, for two minutes', async () => {
    vi.useFakeTimers({ toFake: ['Date'] });
    const target = { hwnd: NOTEPAD.hwnd };
    expect(await captureFocusContext()).toMatchObject({ target, origin: 'external' });
    road().peer.always('field', { ...USUAL_REPLIES.field, hwnd: 1, pid: process.pid });
    vi.advanceTimersByTime(100_000);
    expect(await captureFocusContext()).toMatchObject({ target, origin: 'own-window' });
    vi.advanceTimersByTime(30_000);
    expect(await captureFocusContext()).toEqual({ focus: null, target: null, origin: 'own-window' });
  });
});

test('the Paste button pastes the held text once', async () => {
  holdText('Nowhere to go.');
  expect(await road().recording.pasteHeld()).toMatchObject({ ok: true, clipboardOnly: false });
  expect(await road().recording.pasteHeld()).toMatchObject({ ok: false, reason: 'nothing-held', ms: 0 });
  expect(road().pasted).toEqual(['Nowhere to go.']);
});
