// What the recogniser process is asked. Unasked, it tells the progress of a load.
import type { LOCAL_DTYPE } from '../../../../../shared/transcription/local-models.ts';
import type { HubAccess } from './hub-access.ts';

export interface LoadRequest {
  model: string;
  cacheDir: string;
  dtype: typeof LOCAL_DTYPE;
  /** Where missing files are fetched from. Without it, the network is never touched. */
  hub?: HubAccess;
}

/** Something that may have been said. */
export interface Phrase {
  /** What comes before the words. Something like it will do. */
  opening: string;
  words: string;
}

export interface Job {
  /** Mono, 16 kHz. */
  pcm: Float32Array;
  language: string | null;
  /** To choose among when no language is given, the user's first language first. */
  candidates: string[] | null;
  /** Only whether this was said is asked. The text is then it, or empty. */
  expected?: Phrase;
}

export interface JobResult {
  text: string;
  ms: number;
  /** Given or detected; empty when neither. */
  language: string;
}

export interface RecogniserApi {
  load(request: LoadRequest): Promise<void>;
  /** Pauses, or resumes, what a load is fetching. */
  hold(held: boolean): void;
  /** Its callers wait for their turn: one clip at a time. */
  transcribe(job: Job): Promise<JobResult>;
}
