// What the user said and asked for themselves.
import { orElse } from '../../../shared/basics/attempt.ts';
import { listRuns } from '../../agent/store/runs.ts';
import { readData } from '../../core/store/data/data-file.ts';
import type { VoiceSample } from './voice/measure.ts';

const MAX_DICTATIONS = 500;

/** The requests of the stored runs, newest first, without those that a routine or a demonstration made. */
export function ownRequests(): string[] {
  const runs = orElse(listRuns, []);
  return runs
    .filter(({ taskId, startedBy }) => !taskId && startedBy !== 'demo')
    .map(({ task }) => task.split('\n\n', 1)[0]?.trim() ?? '')
    .filter(Boolean);
}

/** Newest first, without those that were commands, and without any from before that time. */
export function dictationSamples(since: string | null = null): VoiceSample[] {
  return orElse(() => readData().transcripts, [])
    .slice(0, MAX_DICTATIONS)
    .filter(({ action, timestamp }) => !action && (!since || timestamp > since))
    .map(({ correctedText, rawText, surface, appContext }) => ({
      text: (correctedText || rawText).trim(),
      source: 'dictation' as const,
      surface: surface || appContext,
    }))
    .filter(({ text }) => text);
}
