// Finds the voices of a meeting and names its speakers, which would hold the main process when the meeting was long.
import { serveWorker } from '../../../core/workers/serve.ts';
import { clusterVoices } from '../voices/clustering/cluster-voices.ts';
import type { AnalysedWindow } from '../voices/records.ts';
import { nameSpeakers, type TranscriptToName } from './name-speakers.ts';

let windows: AnalysedWindow[] = [];

const api = {
  ready: (_: undefined) => true as const,
  /** Windows come in parts, because sending hours of them at once would hold the sender. */
  add(more: AnalysedWindow[]): void {
    windows.push(...more);
  },
  /** All that were added since the last time. */
  cluster(_: undefined) {
    const added = windows;
    windows = [];
    return clusterVoices(added);
  },
  name: (transcript: TranscriptToName) => nameSpeakers(transcript),
};

export type SpeakersApi = typeof api;

serveWorker(api);
