// Loads Whisper on the speech runtime.
import { env, pipeline, type ProgressInfo } from '@huggingface/transformers';
import { sum } from '../../../../../shared/basics/numbers.ts';
import type { ByteProgress } from '../../../../../shared/transcription/local-status.ts';
import { type Decode, decoderFor } from './decode.ts';
import { hubFetch } from './hub-access.ts';
import type { LoadRequest } from './protocol.ts';

const SESSION_OPTIONS = {
  // Threads that spin while they wait take the processor from everything else, and from each other.
  extra: { session: { intra_op: { allow_spinning: '0' } } },
  // A plan of the memory is made for each length of text, and none of them is ever met again.
  enableMemPattern: false,
};

function summedOverFiles(onProgress: (progress: ByteProgress) => void): (event: ProgressInfo) => void {
  const files = new Map<string, ByteProgress>();
  return (event) => {
    if (event.status !== 'progress' || !event.total) return;
    const all = [...files.set(event.file, event).values()];
    onProgress({ loaded: sum(all.map(({ loaded }) => loaded)), total: sum(all.map(({ total }) => total)) });
  };
}

export async function loadWhisper(
  { model, cacheDir, dtype, hub }: LoadRequest,
  onProgress: (progress: ByteProgress) => void,
): Promise<Decode> {
  env.cacheDir = cacheDir;
  env.allowLocalModels = false;
  env.fetch = await hubFetch(hub);
  if (hub) env.remoteHost = hub.origin;
  const recognise = await pipeline('automatic-speech-recognition', model, {
    dtype,
    session_options: SESSION_OPTIONS,
    progress_callback: summedOverFiles(onProgress),
  });
  return decoderFor(recognise);
}
