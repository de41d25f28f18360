import fs from 'node:fs';
import path from 'node:path';
import { afterEach, describe, expect, it, test } from 'vitest';
import { inEnglish } from '../../../../../../test/support/in-english.ts';
import { consoleLines } from '../../../../../../test/support/console-lines.ts';
import { joined, silence, spoken } from '../../../../../../test/support/e2e/sound.ts';
import { useFakeHost } from '../../../../../../test/support/fake-host/use-fake-host.ts';
import {
  conversation,
  installToyVoiceModels,
  type Talk,
  useToyVoiceModels,
} from '../../../../../../test/support/meetings/toy-voices.ts';
import { dataPath } from '../../../../core/store/data-folder.ts';
import { stopSpeakersWorker } from '../../speakers/speakers-worker.ts';
import { diarisationError } from '../../../../../../test/support/meetings/diarisation-error.ts';
import type { ChannelVoices } from '../records.ts';
import { enrolVoice } from '../voiceprint/enrol.ts';
import { forgetVoiceprint } from '../voiceprint/voiceprint.ts';
import { ask, diariserIsReady, shutdownDiarizer } from './diariser.ts';
import { beginDiarising, feedDiarizer, finishDiarising } from './meeting-voices.ts';

const CHUNK_MS = 12_000;
const SAMPLES_PER_MS = 16;

const host = useFakeHost();
afterEach(() => {
  shutdownDiarizer();
  stopSpeakersWorker();
});

function feed(sound: Float32Array): void {
  for (let at = 0; at < sound.length; at += CHUNK_MS * SAMPLES_PER_MS)
    feedDiarizer('m', 'system', at / SAMPLES_PER_MS, sound.slice(at, at + CHUNK_MS * SAMPLES_PER_MS));
}

function errorOf(reality: Talk[], { turns }: ChannelVoices): number {
  return diarisationError(
    reality,
    turns.map(({ voice: speaker, start, end }) => ({ speaker, start, end })),
  ).der;
}

describe('with toy models', () => {
  const hub = useToyVoiceModels();
  const turns: Talk[] = Array.from({ length: 10 }, (_, at) => ({
    speaker: at % 3 === 1 ? 'Ben' : 'Ana',
    start: at * 4000,
    end: at * 4000 + 3500,
  }));
  const sound = conversation(turns, { Ana: 500, Ben: 3500 });

  it('fetches its models at the first meeting, and tells two voices apart', async () => {
    consoleLines();
    beginDiarising('m');
    feed(sound);
    const voices = await finishDiarising('m');
    expect(voices?.mic).toBeNull();
    expect(voices?.system?.voices.map(({ id }) => id)).toEqual(['system-1', 'system-2']);
    expect(errorOf(turns, voices!.system!)).toBeLessThan(0.1);
    expect(hub().requests).toHaveLength(2);
  });

  it.each<[string, (model: Buffer) => { body: Buffer; length?: number }]>([
    ['has the wrong hash', (model) => ({ body: Buffer.from(model.toReversed()) })],
    ['is cut short', (model) => ({ body: model.subarray(0, 100), length: model.length })],
  ])('does without voices when a download %s, and tries again', async (_, instead) => {
    const lines = consoleLines();
    hub().instead = instead;
    beginDiarising('m');
    feed(sound);
    expect(await finishDiarising('m')).toBeNull();
    expect(lines.join('\n')).toContain('speakers will come from the meeting app only');
    const files = fs.readdirSync(dataPath('local-models'), { recursive: true }).map(String);
    expect(files.filter((file) => path.extname(file) === '.onnx')).toEqual([]);

    hub().instead = undefined;
    beginDiarising('m');
    feed(sound);
    expect((await finishDiarising('m'))?.system?.voices).toHaveLength(2);
  });

  it('ends at once with the voices found until then when its worker dies', async () => {
    consoleLines();
    installToyVoiceModels();
    beginDiarising('m');
    await expect.poll(diariserIsReady).toBe(true);
    feed(sound);
    // Pieces are answered in their order.
    await ask('analyse', { channel: 'mic', offsetMs: 0, pcm: new Float32Array(2000) });
    feed(sound);
    const finishing = finishDiarising('m');
    host().workers.spawned[0]?.kill();
    expect((await finishing)?.system?.voices).toHaveLength(2);
    expect(diariserIsReady()).toBe(false);
  });

  it('enrols the voice of one person, keeps it unreadable, and forgets it', async () => {
    consoleLines();
    installToyVoiceModels();
    expect(inEnglish((await enrolVoice(new Float32Array())).message)).toContain('Nothing was recorded');
    expect(host().workers.spawned).toEqual([]);
    expect(inEnglish((await enrolVoice(sound.slice(0, 5.4 * 16_000))).message)).toContain('5 seconds');
    const status = { enrolled: true, createdAt: expect.any(String), seconds: 7 };
    const own = conversation([{ speaker: 'Ana', start: 0, end: 7000 }], { Ana: 500 });
    expect(await enrolVoice(own)).toMatchObject({ ok: true, status });
    expect(fs.readFileSync(dataPath('voiceprint.json'), 'utf8')).not.toMatch(/vector|createdAt/);
    expect(forgetVoiceprint()).toEqual({ enrolled: false, createdAt: null, seconds: 0 });
    expect(fs.existsSync(dataPath('voiceprint.json'))).toBe(false);
  });
});

const models = process.env.DORVANE_TEST_MODELS ?? '';

test.skipIf(!models)('tells real voices apart with the real models (needs DORVANE_TEST_MODELS)', async () => {
  consoleLines();
  fs.symlinkSync(path.resolve(models), dataPath('local-models'));
  const lines = [
    ['slt', 'good morning everybody, we have to talk about the money for the new school building'],
    ['rms', 'the price of the windows went up again last week and nobody told the people in the office'],
    ['slt', 'my brother wants to know who will pay for the garden before the end of the summer'],
    ['rms', 'i will send the letter to the bank on friday and ask them for another month'],
  ] as const;
  const parts: Float32Array[] = [];
  const turns: Talk[] = [];
  let at = 0;
  for (const [speaker, words] of lines) {
    const speech = spoken(words, speaker);
    const ms = speech.length / SAMPLES_PER_MS;
    turns.push({ speaker, start: at, end: at + ms });
    at += ms + 500;
    parts.push(speech, silence(0.5));
  }
  beginDiarising('m');
  feed(joined(parts));
  const voices = await finishDiarising('m');
  expect(voices?.system?.voices).toHaveLength(2);
  expect(errorOf(turns, voices!.system!)).toBeLessThan(0.1);
});
