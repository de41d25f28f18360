// What the voice process gives to its models, and what it makes of their answers.
import { execFileSync } from 'node:child_process';
import { writeFileSync } from 'node:fs';
import path from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { LANGUAGE_VOICES } from '../../../../shared/speech/voices.ts';
import { BASE_MODEL, LOCAL_DTYPE } from '../../../../shared/transcription/local-models.ts';
import { WorkerClient } from '../../../core/workers/client.ts';
import { newRecogniserWorker } from '../../transcription/offline/worker-link.ts';
import { diacritise } from './diacritise.ts';
import { kokoroPhonemes, withinLimit } from './kokoro.ts';
import { idsOf } from './piper.ts';
import { pronounce } from './pronounce.ts';
import type { VoiceApi } from './protocol.ts';
import { normalisePeak, trimSilence } from './sound.ts';
import { applyTashkeel, needsTashkeel, tashkeelInput } from './tashkeel.ts';

const host = useFakeHost();

const SENTENCES: Record<string, string> = {
  en: 'Hello, world!',
  ar: 'مرحبا، يا صديقي؟',
  es: 'El jueves, José.',
  fr: "Bonjour, l'ami.",
  de: 'Schöne Grüße, ich.',
  hi: 'नमस्ते दुनिया।',
  it: 'Ciao, amico.',
  pt: 'Olá, irmã.',
  ru: 'Привет, мир.',
  tr: 'Merhaba, dünya.',
  pl: 'Cześć, świecie.',
  nl: 'Goedendag, wereld.',
  fa: 'سلام، دنیا؟',
  uk: 'Привіт, світе.',
};

it('pronounces each language, without a separator or a mark of the phonemiser', async () => {
  for (const { code, espeak } of LANGUAGE_VOICES) {
    if (!espeak) continue;
    const stretches = await pronounce(SENTENCES[code] ?? '', code);
    expect([code, ...stretches.map(({ mark }) => mark)]).toHaveLength(code === 'hi' ? 2 : 3);
    expect(stretches.map(({ phonemes }) => phonemes).join(' ')).toMatch(/^[^_|0-9\n]+$/);
  }
  const mixed = await pronounce('The word مرحبا means hello at 2.5 percent.', 'en');
  expect(mixed.map(({ language }) => language)).toEqual(['en', 'ar', 'en']);
  expect(mixed.map(({ phonemes }) => phonemes).join()).not.toContain('ˈæɹəbɪk');
  await expect(pronounce('?! …', 'en')).rejects.toThrow('nothing to say: "?! …"');
});

it('adjusts phonemes for Kokoro, the English ones alone to English sounds', () => {
  const adjust = (phonemes: string, language: string, voice = 'af_heart') =>
    kokoroPhonemes({ phonemes, language, mark: '' }, voice);
  expect([adjust('xwˈeβes rʲ', 'es'), adjust('lɔx rʲ', 'en'), adjust('ç ɔ̃', 'pt')]).toEqual([
    'xwˈeβes rj',
    'lɔk ɹj',
    'ç ɔ̃',
  ]);
  expect([adjust('nˈaɪnti', 'en'), adjust('nˈaɪnti', 'en', 'bf_emma'), adjust('wˈʌnhˈʌndɹɪd', 'en')]).toEqual(
    ['nˈaɪndi', 'nˈaɪnti', 'wˈʌn hˈʌndɹɪd'],
  );
});

it('leaves nothing of a long piece unspoken', () => {
  const stretches = ['a'.repeat(150), 'b'.repeat(60), 'c '.repeat(300).trim(), 'd'.repeat(450)];
  const parts = withinLimit(stretches);
  expect(Math.max(...parts.map(({ length }) => length))).toBeLessThanOrEqual(200);
  expect(parts.join('').replaceAll(' ', '')).toBe(stretches.join('').replaceAll(' ', ''));
});

it('finds accented phonemes in a Piper map, and pads each', () => {
  const ids = new Map([
    ['_', [0]],
    ['^', [1]],
    ['$', [2]],
    ['c', [5]],
    ['\u0327', [7]],
  ]);
  expect(idsOf('ç☃', ids)).toEqual({ sequence: [1, 0, 5, 0, 7, 0, 2], unknown: 1 });
});

it('makes clips equally loud, and takes the silence off their ends', () => {
  const peaks = [0.5, 0.88, 0.01].map((peak) => {
    const samples = Float32Array.of(0, -peak);
    normalisePeak(samples);
    return Math.abs(samples[1] ?? 0).toFixed(2);
  });
  expect(peaks).toEqual(['0.89', '0.88', '0.01']);
  const samples = new Float32Array(1000);
  samples.fill(0.5, 300, 400);
  expect(trimSilence(samples, 1000)).toHaveLength(20 + 100 + 60);
});

it('gives the model for vowel marks what it knows, and writes the shadda first', () => {
  expect([needsTashkeel('abc'), tashkeelInput('  '), tashkeelInput('م'.repeat(12_001))]).toEqual([
    false,
    null,
    null,
  ]);
  const fathaShadda = tashkeelInput('\u064Eمَّ');
  const shaddaFatha = tashkeelInput('م\u0651\u064E');
  expect([fathaShadda?.hints, shaddaFatha?.hints]).toEqual([[11], [11]]);
  const input = tashkeelInput('مر 24 A🎉 ب');
  expect(input?.ids).toEqual([48, 34, 1, 2, 2, 1, 1, 25]);
  expect(input && applyTashkeel(input, [0, 5, 11, 1, 1, 1, 1, 1, 14])).toBe(
    'م\u064Eر\u0651\u064E 24 A🎉 ب\u0652',
  );
});

it('reads the text as it is written when the model for vowel marks is damaged', async () => {
  const model = path.join(host().app.paths.temp, 'model.onnx');
  writeFileSync(model, 'no model');
  const warnings: string[] = [];
  expect(await diacritise('مرحبا', model, (warning) => warnings.push(warning))).toBe('مرحبا');
  expect(warnings).toEqual([expect.stringContaining('Arabic diacritics were skipped')]);
});

// The folder is laid out like `local-models`, and holds whisper-base, Kokoro and tashkeel.
const models = process.env.DORVANE_TEST_MODELS ?? '';

it.skipIf(!models)(
  'is understood by the recogniser (needs DORVANE_TEST_MODELS)',
  async () => {
    expect(
      await diacritise(
        'ذهب الولد إلى المدرسة.',
        path.join(models, 'tashkeel/model.onnx'),
        expect.unreachable,
      ),
    ).toBe('ذَهَبَ الْوَلَدُ إِلَى المَدْرَسَةِ.');
    const voice = new WorkerClient<VoiceApi>('voice');
    const recogniser = newRecogniserWorker();
    onTestFinished(() => (voice.stop(), recogniser.stop()));
    await voice.request('load', { cacheDir: models, modelId: 'onnx-community/Kokoro-82M-v1.0-ONNX' });
    await recogniser.request('load', { model: BASE_MODEL, cacheDir: models, dtype: LOCAL_DTYPE });

    async function hear(text: string, language: string, id: string): Promise<string> {
      const { wav } = await voice.request('speak', { text, language, engine: 'kokoro', voice: id, speed: 1 });
      const file = path.join(host().app.paths.temp, 'said.wav');
      writeFileSync(file, Buffer.from(wav, 'base64'));
      const raw = execFileSync('ffmpeg', `-v error -i ${file} -ar 16000 -ac 1 -f f32le -`.split(' '));
      const pcm = new Float32Array(new Uint8Array(raw).buffer);
      return (await recogniser.request('transcribe', { pcm, language, candidates: null })).text.toLowerCase();
    }
    expect(await hear('We should buy new computers for the office on Thursday.', 'en', 'bf_emma')).toMatch(
      /we should buy new computers for the office on thursday/,
    );
    expect(await hear('El jueves, José compró un coche rojo para su hermana.', 'es', 'ef_dora')).toMatch(
      /jueves,? josé compr[oó] un coche rojo para su hermana/,
    );
  },
  180_000,
);
