// The words for a coding job that is being watched in a terminal.
import { isOneOf } from '../../basics/records.ts';

const WATCH_PHASES = [
  'watching',
  'needs-input',
  'quiet',
  'stuck',
  'checking',
  'finished',
  'continuing',
  'needs-you',
  'stopped',
] as const;
type WatchPhase = (typeof WATCH_PHASES)[number];

const JOB_VERDICTS = ['done', 'partly', 'failed', 'not-verified'] as const;
type JobVerdict = (typeof JOB_VERDICTS)[number];

/** What happens when a watched job finishes: it is checked and carried on if unfinished, or the person is only told. */
export type JobFinish = 'continue' | 'tell';
export const DEFAULT_JOB_FINISH: JobFinish = 'continue';
/**
 * For one chain of jobs. After these the person is asked.
 * @public Coding jobs
 */
export const MAX_FOLLOW_UP_ROUNDS = 3;

const PHASE_WORDS: Record<Exclude<WatchPhase, 'finished'>, string> = {
  watching: 'Watching',
  'needs-input': 'Needs your answer',
  quiet: 'No output for a while',
  stuck: 'Maybe stuck',
  checking: 'Checking the work',
  continuing: 'Continuing the work',
  'needs-you': 'Needs you',
  stopped: 'Stopped',
};

const VERDICT_WORDS: Record<JobVerdict, string> = {
  done: 'Done, checked',
  partly: 'Partly done',
  failed: 'Did not finish',
  'not-verified': 'Finished, not verified',
};

function verdictWord(verdict?: string | null): string {
  return isOneOf(verdict, JOB_VERDICTS) ? VERDICT_WORDS[verdict] : 'Finished';
}

/**
 * Empty for a phase that is not known.
 * @public Coding jobs
 */
export function phaseWord(phase: string | null | undefined, verdict?: string | null): string {
  if (!isOneOf(phase, WATCH_PHASES)) return '';
  return phase === 'finished' ? verdictWord(verdict) : PHASE_WORDS[phase];
}
