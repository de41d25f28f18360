// Measures how long somebody speaks in a recording.
import { serveWorker } from '../../../core/workers/serve.ts';
import { loadVoiceModel } from './voice-model.ts';
import { VOICE_WINDOW_SAMPLES as WINDOW } from './window.ts';

/** High, since music and noise are no speech. */
const SURE = 0.8;

const api = {
  ready: (_: undefined) => true as const,
  /** In samples. */
  async voiced({ model, samples }: { model: string; samples: Float32Array }): Promise<number> {
    const { probability } = await loadVoiceModel(model);
    let voiced = 0;
    for (let at = 0; at + WINDOW <= samples.length; at += WINDOW)
      if ((await probability(samples.slice(at, at + WINDOW))) >= SURE) voiced += WINDOW;
    return voiced;
  },
};

export type VoiceCheckApi = typeof api;

serveWorker(api);
