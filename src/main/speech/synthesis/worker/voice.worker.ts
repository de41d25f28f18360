// The voice process: it holds the models, and turns one piece of text into one clip.
import os from 'node:os';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { serveWorker } from '../../../core/workers/serve.ts';
import { setHeld } from '../../transcription/offline/worker/hub-access.ts';
import { espeak } from './espeak.ts';
import { KOKORO_RATE, loadKokoro, type SpeakKokoro } from './kokoro.ts';
import { speakPiper } from './piper.ts';
import type { VoiceApi, VoiceNotice } from './protocol.ts';
import { clipOf } from './sound.ts';

const THREADS = clamp(Math.floor(os.availableParallelism() / 2), 1, 4);

let loading: Promise<SpeakKokoro> | undefined;

const tell = serveWorker<VoiceApi, VoiceNotice>({
  async load(request) {
    const startedAt = Date.now();
    loading ??= loadKokoro(request, THREADS, (download) => tell({ download }));
    // The first words should not wait for it.
    espeak().catch((error: unknown) =>
      tell({ warning: `the phonemizer would not start: ${errorMessage(error)}` }),
    );
    try {
      await loading;
    } catch (error) {
      loading = undefined;
      throw error;
    }
    return { ms: Date.now() - startedAt, threads: THREADS };
  },
  hold: setHeld,
  async speak(request) {
    if (request.engine === 'piper' && request.files) {
      const { samples, rate } = await speakPiper(request, request.files, THREADS, (warning) =>
        tell({ warning }),
      );
      return clipOf(samples, rate);
    }
    if (!loading)
      throw new Error('the voice worker was asked to speak before it was told where the model lives');
    return clipOf(await (await loading)(request), KOKORO_RATE);
  },
});
