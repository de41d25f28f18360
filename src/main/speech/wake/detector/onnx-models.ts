// The wake word's four models on the ONNX Runtime.
import { InferenceSession, Tensor } from 'onnxruntime-node';
import { floatsOf, loadVoiceModel, SMALL_MODEL } from '../../transcription/voice/voice-model.ts';
import { EMB_DIM, MEL_FRAMES, MEL_IN, N_MELS, WIN_EMB, type WakeModels } from './detector.ts';
import type { ModelPaths } from './messages.ts';

export async function loadWakeModels(paths: ModelPaths): Promise<WakeModels> {
  const load = (path: string) => InferenceSession.create(path, SMALL_MODEL);
  const [mel, emb, head, voice] = await Promise.all([
    load(paths.mel),
    load(paths.emb),
    load(paths.head),
    loadVoiceModel(paths.vad),
  ]);

  return {
    mel: async (audio) => floatsOf(await mel.run({ audio: new Tensor(audio, [1, MEL_IN]) }), 'mel'),
    emb: async (frames) =>
      floatsOf(await emb.run({ mel: new Tensor(frames, [1, MEL_FRAMES, N_MELS, 1]) }), 'embeddings'),
    async head(embeddings) {
      const outputs = await head.run({ embeddings: new Tensor(embeddings, [1, WIN_EMB, EMB_DIM]) });
      return floatsOf(outputs, 'score')[0] ?? 0;
    },
    vad: voice.probability,
    resetVad: voice.reset,
  };
}
