// The words for a coding job that is being watched in a terminal.
import { isOneOf } from '../../basics/records.ts';
import { fillPlaceholders, type Said } from '../../language/said.ts';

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
export type WatchPhase = (typeof WATCH_PHASES)[number];

const JOB_VERDICTS = ['done', 'partly', 'failed', 'not-verified'] as const;
export type VerdictWord = (typeof JOB_VERDICTS)[number];

/** What happens when a watched job finishes: it is checked and carried on if unfinished, or the person is only told. */
export type JobFinish = 'continue' | 'tell';
export const DEFAULT_JOB_FINISH: JobFinish = 'continue';
/** For one chain of jobs. After these the person is asked. */
export const MAX_FOLLOW_UP_ROUNDS = 3;

/** What a job waits for. */
export interface JobQuestion {
  text: string;
  /** A secret is a password, a code or a token. */
  kind: 'secret' | 'choice' | 'yes-no' | 'enter' | 'text';
  /** Of a choice. */
  options: string[];
  /** By keys typed into its terminal, by the person there, or by going on with its session. */
  answerBy: 'type' | 'terminal' | 'resume';
  /** What showed it: a known prompt, a question followed by silence, or the job's last words. */
  confidence: 'pattern' | 'silence' | 'ended';
}

/** A watched job, as pages and notices show it. */
export interface JobWatchView {
  id: string;
  /** The coding agent's name. */
  label: string;
  /** The last name of the project's folder. */
  folder: string;
  phase: WatchPhase;
  verdict: VerdictWord | null;
  reasons: Said[];
  question: JobQuestion | null;
  /** The first job of the follow-ups that it belongs to. */
  chain: string;
  round: number;
  maxRounds: number;
  origin: 'telegram' | 'desktop';
  live: boolean;
  /** It has a window that the person can see. */
  visible: boolean;
  exitCode: number | null;
  startedAt: number;
  endedAt: number | null;
  lastOutputAt: number;
  reattached: boolean;
}

export interface JobWatchEvent {
  seq: number;
  at: number;
  id: string;
  phase: WatchPhase;
  verdict: VerdictWord | null;
  round: number;
  tool: string;
  /** The kind of the question that the job waits on. */
  prompt: JobQuestion['kind'] | null;
}

/** Where an answer or a message went. */
export type AnswerRoute = 'none' | 'terminal' | 'resumed' | 'typed' | 'queued';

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

const VERDICT_WORDS: Record<VerdictWord, string> = {
  done: 'Done, checked',
  partly: 'Partly done',
  failed: 'Did not finish',
  'not-verified': 'Finished, not verified',
};

function verdictWord(verdict?: string | null): string {
  return isOneOf(verdict, JOB_VERDICTS) ? VERDICT_WORDS[verdict] : 'Finished';
}

/** Empty for a phase that is not known. */
export function phaseWord(phase: string | null | undefined, verdict?: string | null): string {
  if (!isOneOf(phase, WATCH_PHASES)) return '';
  return phase === 'finished' ? verdictWord(verdict) : PHASE_WORDS[phase];
}

/** For the model and the log. */
export function reasonsText(reasons: readonly Said[]): string {
  return reasons.map((reason) => fillPlaceholders(reason)).join('; ');
}
