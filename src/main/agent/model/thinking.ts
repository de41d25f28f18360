// Decides which turns the model thinks on. Thinking is slower and has a prompt cache of its own.
import { factsOf } from '../../../shared/agent/tool-facts.ts';
import { oneOf } from '../../../shared/basics/records.ts';
import type { Settings } from '../../../shared/settings/settings.ts';

export type ThinkingMode = Settings['agentThinking'];

const DEFAULT_THINKING: ThinkingMode = 'smart';
const MAX_THINKING_TURNS = 3;
/** Only the head of a result says how the step went. */
const RESULT_HEAD_CHARS = 600;

/** What the loop gathered during one turn, for the next. */
export interface TurnSignals {
  opening?: boolean;
  multiStep?: boolean;
  planned?: boolean;
  /** A reply was sent back, the model that can see was lost, or the user declined a card. */
  declined?: boolean;
  userDeclined?: boolean;
  proposedRisky?: boolean;
  stepFailed?: boolean;
  unexpected?: boolean;
  limitHit?: boolean;
  modelAsked?: boolean;
  /** Thinking turns so far. */
  spent?: number;
  /** The previous turn thought. */
  previous?: boolean;
}

/** The first that is set gives the reason. */
const OCCASIONS = [
  ['declined', 'declined'],
  ['proposedRisky', 'before-confirmation'],
  ['stepFailed', 'step-failed'],
  ['unexpected', 'unexpected-observation'],
  ['limitHit', 'limit-hit'],
  ['modelAsked', 'model-asked'],
] as const;

export type ThinkingReason = 'always' | (typeof OCCASIONS)[number][1] | 'opening-multi-step';

export function readThinkingMode(value: unknown): ThinkingMode {
  return oneOf(value, ['off', 'always', 'smart'], DEFAULT_THINKING);
}

/** From then on no turn thinks, unless all do. */
export const hasThoughtEnough = (spent = 0) => spent >= MAX_THINKING_TURNS;

export function shouldThink(mode: ThinkingMode, signals: TurnSignals): ThinkingReason | null {
  if (mode === 'off') return null;
  if (mode === 'always') return 'always';
  if (hasThoughtEnough(signals.spent)) return null;
  if (signals.previous && !signals.userDeclined) return null;
  const occasion = OCCASIONS.find(([signal]) => signals[signal]);
  if (occasion) return occasion[1];
  return signals.opening && signals.multiStep && !signals.planned ? 'opening-multi-step' : null;
}

const WORK_VERB =
  /\b(?:research|compare|summari[sz]|draft|write|publish|schedule|migrate|audit|review|plan|organi[sz]|clean up|sort out|set up|fix|update|rename|reply|respond)/i;
const COUNT_WORD = /\b(?:\d+|two|three|four|five|six|seven|eight|nine|ten|each|every|all|both)\b/i;
const COUNTED_THING =
  /\b(?:of|them|(?:article|draft|post|item|file|page|email|tab|row|record|photo|image)s?)\b/i;
const SEQUENCE_WORD = /\b(?:then|after that|afterwards)\b|\bonce\b.{0,40}\b(?:is|are) done\b/i;

export function looksMultiStep(request: string): boolean {
  if (WORK_VERB.test(request) || SEQUENCE_WORD.test(request)) return true;
  const countAt = request.search(COUNT_WORD);
  return countAt >= 0 && COUNTED_THING.test(request.slice(countAt));
}

const TROUBLE_PHRASES = [
  "no results|0 results|no matches|nothing found|not found|no such|could not find|couldn't find",
  'sign in|log in|login|signed out|session expired|unauthori[sz]ed|access denied|permission denied',
  'error|something went wrong|try again|rate limit|too many requests',
  'captcha|are you a robot|verify you are human',
  '404|403|500|502|503',
];
const TROUBLE = new RegExp(String.raw`\bfailed \[|\b(?:${TROUBLE_PHRASES.join('|')})\b`, 'i');

export function stepLooksUnexpected(tool: string, resultText = ''): boolean {
  return factsOf(tool)?.answers !== 'content' && TROUBLE.test(resultText.slice(0, RESULT_HEAD_CHARS));
}

/** A low hit rate is expected after a compaction and on a thinking turn. Otherwise the prompt's prefix changed. */
export function cacheVerdict(
  turn: { rate: number; thought: boolean; compacted: boolean },
  threshold: number,
): 'ok' | 'thinking-cache' | 'alarm' {
  if (turn.compacted || turn.rate >= threshold) return 'ok';
  return turn.thought ? 'thinking-cache' : 'alarm';
}
