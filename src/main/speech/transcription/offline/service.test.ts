import fs from 'node:fs';
import { afterEach, describe, expect, it, onTestFinished } from 'vitest';
import { soundOf, spoken } from '../../../../../test/support/e2e/sound.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { silence } from '../../../../../test/support/speech/clips.ts';
import { DECODER_FILE, machineWith, useModelHub } from '../../../../../test/support/speech/model-hub.ts';
import { installToyWhisper, TOY_TRANSCRIPT } from '../../../../../test/support/speech/toy-whisper.ts';
import {
  BASE_MODEL,
  BEST_MODEL,
  LOCAL_DTYPE,
  LOCAL_SAMPLE_RATE,
  TINY_MODEL,
} from '../../../../shared/transcription/local-models.ts';
import { applySettingsChange } from '../../../core/store/settings-effects.ts';
import { registerTranscription } from '../register.ts';
import { localModelDownloaded, modelFilePath } from './model-folder.ts';
import { loadedLocalModel, localLoading, transcribeLocally, whenLocalReady } from './recogniser.ts';
import { localStatus, shutdownLocal, warmLocal } from './service.ts';
import { partsOf } from './worker/parts.ts';
import { endsInLoop, LoopGuard, withoutRepeats } from './worker/repeats.ts';
import { loadModel, newRecogniserWorker } from './worker-link.ts';

/** What a busy machine may take to start the recogniser's process and load a model. */
const LOADING = { timeout: 60_000 };

const host = useFakeHost();
const installTiny = () => installToyWhisper(host().app.paths.userData, TINY_MODEL);
afterEach(shutdownLocal);

describe('with a hub on loopback', () => {
  const hub = useModelHub();

  it('loads a whole model without the network, and chooses among the candidate languages', async () => {
    installTiny();
    const worker = newRecogniserWorker();
    await loadModel(worker, TINY_MODEL);
    const cases: [seconds: number, given: string | null, candidates: string[] | null, used: string][] = [
      [2, null, ['en', 'ar'], 'en'],
      [5, null, ['en', 'ar'], 'ar'],
      [2, null, [' AR '], 'ar'],
      [2, null, ['xx'], 'de'],
      [2, 'en', null, 'en'],
    ];
    for (const [seconds, language, candidates, used] of cases) {
      const result = await worker.request('transcribe', {
        pcm: silence(seconds),
        language,
        candidates,
      });
      expect(result).toMatchObject({ text: TOY_TRANSCRIPT, language: used });
    }
    const long = await worker.request('transcribe', {
      pcm: silence(40),
      language: null,
      candidates: ['ar'],
    });
    expect(long).toMatchObject({ text: expect.stringContaining(TOY_TRANSCRIPT), language: 'ar' });
    expect(hub().requests).toEqual([]);
  });

  it('runs a stand-in while the wanted model downloads, then switches, and follows the setting', async () => {
    installTiny();
    registerTranscription();
    const release = Promise.withResolvers<void>();
    hub().nextDecoder = (response, bytes) => release.promise.then(() => response.end(bytes));
    const { local } = host().openPage();
    expect(await local.download('unknown')).toEqual({ ok: true, model: BEST_MODEL });
    await expect
      .poll(local.status, LOADING)
      .toMatchObject({ ready: true, model: TINY_MODEL, downloading: BEST_MODEL });
    warmLocal(BASE_MODEL);

    release.resolve();
    await expect.poll(loadedLocalModel, LOADING).toBe(BEST_MODEL);
    expect(await local.status()).toMatchObject({
      downloaded: [BEST_MODEL, TINY_MODEL],
      progress: null,
      error: '',
    });

    const inProgress = transcribeLocally(silence(1), null);
    applySettingsChange({ localModel: TINY_MODEL });
    expect(await inProgress).toBe(TOY_TRANSCRIPT);
    await expect.poll(loadedLocalModel, LOADING).toBe(TINY_MODEL);
  });

  it('loads a model again after its load failed', async () => {
    hub().files.delete(DECODER_FILE);
    warmLocal(TINY_MODEL);
    await expect.poll(localLoading, LOADING).toBe(false);
    expect(localStatus()).toMatchObject({
      ready: false,
      error: expect.stringContaining('decoder'),
      progress: null,
    });
    expect(fs.existsSync(modelFilePath(TINY_MODEL, 'config.json'))).toBe(true);
    expect(localModelDownloaded(TINY_MODEL)).toBe(false);
    await expect(transcribeLocally(silence(1), null)).rejects.toThrow('the local recogniser is not ready');

    installTiny();
    warmLocal(TINY_MODEL);
    expect(await whenLocalReady(LOADING.timeout)).toBe(true);
    expect(localStatus().error).toBe('');
  });

  it('withdraws a cancelled job and answers the others', async () => {
    installTiny();
    warmLocal(TINY_MODEL);
    await whenLocalReady(LOADING.timeout);
    const cancel = new AbortController();
    const jobs = [undefined, cancel.signal, undefined].map((signal) =>
      transcribeLocally(silence(1), 'en', signal),
    );
    cancel.abort();
    expect(await Promise.allSettled(jobs)).toMatchObject([
      { value: TOY_TRANSCRIPT },
      { reason: { name: 'AbortError' } },
      { value: TOY_TRANSCRIPT },
    ]);
  });

  it('says so when the model does not fit, and fetches nothing', () => {
    machineWith({ freeGib: 3 });
    warmLocal(BASE_MODEL);
    expect(localStatus()).toMatchObject({
      downloading: '',
      error: expect.stringContaining('not enough free space'),
    });
  });

  it.skipIf(!fs.existsSync('/dev/full'))('reports a disk that fills up during the download', async () => {
    installToyWhisper(host().app.paths.userData, BASE_MODEL);
    fs.rmSync(modelFilePath(BASE_MODEL, DECODER_FILE));
    fs.symlinkSync('/dev/full', `${modelFilePath(BASE_MODEL, DECODER_FILE)}.part`);
    warmLocal(BASE_MODEL);
    await expect
      .poll(localStatus)
      .toMatchObject({ error: expect.stringContaining('no space left'), downloaded: [] });
  });
});

// The folder is laid out like `local-models`, and holds Xenova/whisper-base.
const cacheDir = process.env.DORVANE_TEST_MODELS ?? '';

/** As ffmpeg makes them: silence, a fan, the sea, and a tune. */
const NOT_SPEECH = [
  'anullsrc=d=4',
  'anoisesrc=c=white:a=0.05:d=4',
  'anoisesrc=c=brown:a=0.3:d=6',
  "aevalsrc='0.2*sin(2*PI*t*(262+66*mod(floor(3*t),4)))*exp(-4*mod(t,1/3))':d=6",
];

it.skipIf(!cacheDir)(
  'hears real speech with the real model, and nothing in noise or music (needs DORVANE_TEST_MODELS)',
  async () => {
    const worker = newRecogniserWorker();
    onTestFinished(() => worker.stop());
    await worker.request('load', { model: BASE_MODEL, cacheDir, dtype: LOCAL_DTYPE });
    const hear = (pcm: Float32Array) =>
      worker.request('transcribe', { pcm, language: null, candidates: ['ar', 'en'] });

    expect(await hear(spoken('we should buy new computers for the office'))).toMatchObject({
      text: expect.stringMatching(/computers for the office/i),
      language: 'en',
    });
    // It begins within a word, as a piece does that had to be cut.
    const piece = spoken(
      'Tell the supplier that the blue cables arrived, but the adapters are still missing. If nobody objects by noon, I will publish the release notes and write to the customers. My train was late again, so start without me and I will catch up on the way.',
      'awb',
    ).slice(0.8 * LOCAL_SAMPLE_RATE);
    expect((await hear(piece)).text).toMatch(/cables arrived.*customers.*on the way/i);
    const floors = ['ground', 'first', 'second', 'third', 'fourth', 'fifth', 'sixth', 'seventh', 'eighth'];
    const list = spoken(
      floors.map((floor) => `The printer on the ${floor} floor needs new paper.`).join(' '),
    );
    expect((await hear(list)).text.match(/printer/gi)).toHaveLength(floors.length);
    for (const source of NOT_SPEECH) {
      expect([source, await hear(soundOf(source))]).toMatchObject([source, { text: '', language: '' }]);
    }
  },
  240_000,
);

it('parts a long recording in pauses, and leaves no scrap at its end', () => {
  // Five seconds of sound and a quarter of a second of quiet, by turns.
  const talk = (seconds: number) =>
    Float32Array.from({ length: seconds * LOCAL_SAMPLE_RATE }, (_, at) =>
      at % (5.25 * LOCAL_SAMPLE_RATE) < 5 * LOCAL_SAMPLE_RATE ? 0.3 * Math.sin(at / 5) : 0,
    );
  const ends = (seconds: number) => {
    let end = 0;
    return partsOf(talk(seconds)).map((part) => (end += part.length / LOCAL_SAMPLE_RATE));
  };
  const inPause = (seconds: number) => expect.closeTo(seconds, 1);
  expect(ends(29)).toEqual([29]);
  expect(ends(31)).toEqual([inPause(20.9), 31]);
  expect(ends(70)).toEqual([inPause(20.9), inPause(41.9), 70]);
});

it('ends a text that repeats itself for longer than anybody could, and leaves the phrase once', () => {
  const phrase = [5, 6, 7, 8, 9];
  const cases: [tokens: number[], loops: boolean][] = [
    [[1, 2, ...phrase, ...phrase, ...phrase, ...phrase], true],
    [[1, 2, ...phrase, ...phrase, ...phrase, ...phrase, 3], false],
    [[...phrase, ...phrase, ...phrase], false],
    // No, no, no, no, I meant Thursday.
    [[4, 4, 4, 4], false],
    [Array(20).fill(4), true],
  ];
  for (const [tokens, loops] of cases) expect([tokens, endsInLoop(tokens)]).toEqual([tokens, loops]);
  const refrain = [...phrase, ...phrase, ...phrase, ...phrase];
  for (const [seconds, isStuck] of [
    [1, true],
    [8, false],
  ] as const) {
    const guard = new LoopGuard(100, seconds);
    guard.steer(refrain, new Float32Array(101));
    expect(guard.hasStopped).toBe(isStuck);
  }
  expect(withoutRepeats('So. Thank you all. Thank you all. Thank you all. Thank you all.')).toBe(
    'So. Thank you all.',
  );
});
