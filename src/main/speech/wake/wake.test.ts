import { readFileSync, writeFileSync } from 'node:fs';
import { afterEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { decode, joined, silence, spoken } from '../../../../test/support/e2e/sound.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { installToyWakeModels } from '../../../../test/support/speech/toy-wake-models.ts';
import {
  DEFAULTS,
  listensForWakeWord,
  WAKE_HOP_SAMPLES,
  WAKE_SAMPLE_RATE,
} from '../../../shared/wake/wake.ts';
import type { SettingsPatch } from '../../../shared/settings/settings.ts';
import { BASE_MODEL, LOCAL_DTYPE } from '../../../shared/transcription/local-models.ts';
import { newRecogniserWorker } from '../transcription/offline/worker-link.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { applySettingsChange } from '../../core/store/settings-effects.ts';
import { setSettings } from '../../core/store/settings.ts';
import { WakeDetector } from './detector/detector.ts';
import { loadWakeModels } from './detector/onnx-models.ts';
import { WakeGate } from './gate.ts';
import { modelPaths, modelsPresent } from './model-files.ts';
import { PhraseRing, WAKE_AFTERMATH_MS, wakeClip } from './phrase-audio.ts';
import { wakePhraseIn } from './phrase.ts';
import { registerWakeWord } from './register.ts';
import { SelfAudio } from './self-audio.ts';
import {
  isWakeWordRunning,
  noteAudible,
  onWakeWord,
  startWakeWord,
  stopWakeWord,
  takeHop,
  wakeStatus,
} from './service.ts';

/** One test has the worker start five times. */
const PATIENCE = { timeout: 50_000 };

function hopsOf(sound: Float32Array): Float32Array[] {
  const count = Math.floor(sound.length / WAKE_HOP_SAMPLES);
  return Array.from({ length: count }, (_, index) =>
    sound.slice(index * WAKE_HOP_SAMPLES, (index + 1) * WAKE_HOP_SAMPLES),
  );
}

function useToyModels(): void {
  vi.stubEnv('DORVANE_WAKE_MODELS', installToyWakeModels(dataPath()));
}

const recorded = (name: string) =>
  decode(readFileSync(new URL(`../../../../test/support/speech/wake/${name}.flac`, import.meta.url)));

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

it.each([
  ['Hey, door vane.', true],
  ['so Dora Vane open the mail', true],
  ['يا دُور فين', true],
  ['Hey Dorveen, what is next?', true],
  ['يا دوروين', true],
  ['Hey Jordan, open the mail', false],
  ['Dorian and David went to Devon', false],
  ['driving', false],
  ['', false],
])('%j holds the phrase: %s', (text, holds) => {
  expect(wakePhraseIn(text)).toBe(holds);
});

it('scores only a full history of speech, keeps its cool-down, and starts afresh after a silence', async () => {
  const windows: number[] = [];
  let voice = 1;
  const detector = new WakeDetector(
    {
      mel: async (audio) => new Float32Array(256).fill(audio[0]!),
      emb: async (frames) => (windows.push(frames[0]!), new Float32Array(96)),
      head: async () => 1,
      vad: async () => voice,
      resetVad() {},
    },
    DEFAULTS,
  );
  let hop = 0;
  async function firesIn(hops: number): Promise<number[]> {
    const fires: number[] = [];
    for (const end = hop + hops; hop < end;) {
      if ((await detector.pushHop(new Float32Array(WAKE_HOP_SAMPLES).fill(++hop))).fired) fires.push(hop);
    }
    return fires;
  }

  expect(await firesIn(70)).toEqual([27, 65]);
  expect(windows.slice(0, 17)).toEqual(Array.from({ length: 17 }, (_, index) => index + 1));
  voice = 0;
  await firesIn(25);
  windows.length = 0;
  expect(await firesIn(20)).toEqual([]);
  voice = 1;
  await firesIn(1);
  expect(windows).toHaveLength(16);
  await expect(detector.pushHop(new Float32Array(3))).rejects.toThrow('expected 1280 samples, got 3');
});

it.each([
  [{ done: false, slide: 'memory' }, false, false],
  [{ done: false, slide: 'hotkeys' }, false, true],
  [{ done: true }, false, true],
  [{ done: true }, true, false],
])(
  'with the welcome at %j and the agent off: %s, it listens: %s',
  (onboarding, agentOffWithoutHelper, on) => {
    const settings = { wakeWord: true, onboarding, agentOffWithoutHelper };
    expect(listensForWakeWord(settings)).toBe(on);
    expect(listensForWakeWord({ ...settings, wakeWord: false })).toBe(false);
  },
);

it('keeps the last 3.2 s, oldest first', () => {
  const ring = new PhraseRing();
  ring.push(Float32Array.from({ length: 60_000 }, (_, index) => index));
  ring.push(Float32Array.of(-1));
  const kept = ring.snapshot();
  expect([kept.length, kept[0], kept.at(-1)]).toEqual([51_200, 8801, -1]);
});

it('hears itself for at most 30 s of a report, and for a moment after it stops', () => {
  const self = new SelfAudio();
  self.report('card', 0, 0);
  expect(self.audible(1)).toBe(false);
  self.report('card', 40_000, 0);
  expect([self.audible(31_199), self.audible(31_200)]).toEqual([true, false]);
  self.report('card', 0, 1000);
  expect([self.audible(2199), self.audible(2200)]).toEqual([true, false]);
});

it('admits by the latest check, once, and asks its rule when the check fails or is late', async () => {
  vi.useFakeTimers();
  const gate = new WakeGate({ admitUnknown: () => false });
  const verdicts: unknown[] = [];
  gate.begin(
    async () => 'hey dorvane',
    ({ verdict }, isLatest) => verdicts.push([verdict, isLatest]),
  );
  gate.begin(
    async () => '',
    ({ verdict }, isLatest) => verdicts.push([verdict, isLatest]),
  );
  expect(await gate.admit()).toEqual({ admit: false, verdict: 'not-wake' });
  expect(await gate.admit()).toEqual({ admit: true, verdict: 'none' });
  expect(verdicts).toEqual([
    ['wake', false],
    ['not-wake', true],
  ]);

  for (const hear of [() => Promise.reject(new Error('offline')), () => new Promise<string>(() => {})]) {
    gate.begin(hear, () => {});
    const admission = gate.admit();
    await vi.advanceTimersByTimeAsync(4000);
    expect(await admission).toEqual({ admit: false, verdict: 'unknown' });
  }
});

describe('on the real runtime', () => {
  const host = useFakeHost();
  afterEach(stopWakeWord);

  it('stays off without its models', () => {
    vi.stubEnv('DORVANE_WAKE_MODELS', dataPath('none'));
    startWakeWord();
    expect(modelsPresent().missing).toEqual(['logmel.onnx', 'embedder.onnx', 'head.onnx']);
    expect([isWakeWordRunning(), host().windows.all()]).toEqual([false, []]);
  });

  const AT_ITS_PAGE = { onboarding: { done: false, slide: 'hotkeys' } };
  it.each<[SettingsPatch, SettingsPatch, number]>([
    [{ agentOffWithoutHelper: true }, { agentOffWithoutHelper: false }, 1],
    [{ onboarding: { done: false, slide: 'job' } }, { onboarding: { done: true } }, 1],
    [{ onboarding: { done: false, slide: 'job' } }, AT_ITS_PAGE, 0],
    [{ wakeWord: false }, { wakeWord: true }, 0],
  ])('after %j, %j opens the microphone and says so %i times', (before, change, notices) => {
    useToyModels();
    registerWakeWord();
    setSettings({ onboarding: { done: true }, ...before });
    applySettingsChange(change);
    const { shown, open } = host().notifications;
    expect([isWakeWordRunning(), shown.length, open.size]).toEqual([true, notices, notices]);
    applySettingsChange({ wakeWord: false });
    expect(open.size).toBe(0);
  });

  it('wakes on a voice, and not on a hum', async () => {
    useToyModels();
    const detector = new WakeDetector(await loadWakeModels(modelPaths()), DEFAULTS);
    async function wakes(sound: Float32Array): Promise<boolean> {
      let fired = false;
      for (const hop of hopsOf(sound)) fired ||= (await detector.pushHop(hop)).fired;
      return fired;
    }
    expect(await wakes(silence(4).map((_, index) => 0.02 * Math.sin(index / 50)))).toBe(false);
    expect(await wakes(spoken('hey there open the mail'))).toBe(true);
  });

  it('wakes on the phrase, which passes the check, and not on talk', async () => {
    async function wakes(sound: Float32Array): Promise<Float32Array[]> {
      const detector = new WakeDetector(await loadWakeModels(modelPaths()), DEFAULTS);
      const heard: Float32Array[] = [];
      let checkedUntil = (WAKE_AFTERMATH_MS / 1000) * WAKE_SAMPLE_RATE;
      for (const hop of hopsOf(sound)) {
        checkedUntil += hop.length;
        if (!(await detector.pushHop(hop)).fired) continue;
        const ring = new PhraseRing();
        ring.push(sound.subarray(0, checkedUntil));
        heard.push(ring.snapshot());
      }
      return heard;
    }
    expect(await wakes(recorded('talk-without-phrase').subarray(0, 20 * WAKE_SAMPLE_RATE))).toEqual([]);
    const calls = [
      recorded('phrase-then-request'),
      spoken('Hey Dorvane what is seventeen times four', 'awb'),
      // What the recogniser writes for it is "Hey, Norden".
      spoken('Hey Dorvane'),
    ];
    const phrases = await Promise.all(calls.map((said) => wakes(joined([silence(2), said, silence(1)]))));
    expect(phrases.map(({ length }) => length)).toEqual([1, 1, 1]);
    const cacheDir = process.env.DORVANE_TEST_MODELS;
    if (!cacheDir) return;

    const recogniser = newRecogniserWorker();
    onTestFinished(() => recogniser.stop());
    await recogniser.request('load', { model: BASE_MODEL, cacheDir, dtype: LOCAL_DTYPE });
    async function passes(heard: Float32Array): Promise<boolean> {
      const { pcm = silence(1), forceLanguage = null, expected } = wakeClip(heard);
      const job = { pcm, language: forceLanguage, candidates: null, expected };
      return wakePhraseIn((await recogniser.request('transcribe', job)).text);
    }
    for (const heard of phrases.flat()) expect(await passes(heard)).toBe(true);
    for (const other of ['Hey Norman what time is the train', 'I was driving home'])
      expect(await passes(spoken(other))).toBe(false);
  }, 120_000);

  it('reports a wake from its worker, but not one of its own voice', async () => {
    useToyModels();
    const onWake = vi.fn<(latestSound: () => Float32Array) => void>();
    onTestFinished(onWakeWord(onWake));
    const hops = hopsOf(joined([silence(1), spoken('hey there open the mail')]));
    async function speakUntil(counter: 'fires' | 'selfWakes'): Promise<void> {
      let next = 0;
      await vi.waitUntil(() => (takeHop(hops[next++ % hops.length]!), wakeStatus()[counter] > 0), {
        ...PATIENCE,
        interval: 10,
      });
    }

    startWakeWord();
    expect(wakeStatus()).toMatchObject({ running: true, hears: false });
    noteAudible(undefined, 30_000);
    await speakUntil('selfWakes');
    expect(wakeStatus().hears).toBe(true);
    expect(onWake).not.toHaveBeenCalled();
    noteAudible(undefined, 0);
    await speakUntil('fires');
    expect(onWake.mock.calls[0]![0]()).toHaveLength(51_200);
  });

  it('gives up on a worker that keeps dying', async () => {
    useToyModels();
    writeFileSync(modelPaths().head, 'not a model');
    const spawn = vi.spyOn(host().workers, 'spawn');
    vi.useFakeTimers({ toFake: ['setTimeout'] });
    startWakeWord();
    await vi.waitUntil(() => (vi.runOnlyPendingTimers(), !isWakeWordRunning()), PATIENCE);
    expect(spawn).toHaveBeenCalledTimes(5);
  });
});
