// The offline recogniser's process. It holds one model for as long as it lives; another model means another process.
import type { ByteProgress } from '../../../../../shared/transcription/local-status.ts';
import { serveWorker } from '../../../../core/workers/serve.ts';
import { setHeld } from './hub-access.ts';
import type { RecogniserApi } from './protocol.ts';
import type { Decode } from './decode.ts';

let loading: Promise<Decode> | undefined;
let decode: Decode | undefined;

const tellProgress = serveWorker<RecogniserApi, ByteProgress>({
  async load(request) {
    // Imported here, so that a library that cannot be loaded is an answer and not the end of the process.
    loading ??= import('./whisper.ts').then(({ loadWhisper }) => loadWhisper(request, tellProgress));
    decode = await loading;
  },
  hold: setHeld,
  async transcribe(job) {
    if (!decode) throw new Error('the local recogniser is not loaded');
    return decode(job);
  },
});
