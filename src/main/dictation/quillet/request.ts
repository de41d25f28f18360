// What Quillet is given for one dictation, and what it hands back.
import type { FocusContext } from '../../../shared/focus/focus-context.ts';
import type { Said } from '../../../shared/language/said.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import { modelFailure } from '../../core/account/local-api/process.ts';

export interface QuilletRequest {
  text: string;
  focus: FocusContext | null;
  settings: Settings;
  /** The words are to be typed exactly as they were said. */
  verbatim: boolean;
  /** The key was pressed for it, which makes all of it a code request. */
  armed: boolean;
  signal: AbortSignal;
  /** What the user has to know, which the bar also says last. */
  notice?: (sentence: Said) => void;
  /** What is being done now. */
  progress?: (sentence: Said) => void;
  readSelection?: () => Promise<string>;
}

export type QuilletResult = { reason: string } &
  /** To be typed unchanged. */
  (
    | { kind: 'code'; text: string }
    /** Goes on as an ordinary dictation, whose passes must leave the literals alone. */
    | { kind: 'refs'; text: string; literals: string[] }
    /** Nothing is typed. Without `outcome` nothing was done either, and the user was told why. */
    | { kind: 'done'; outcome?: Said }
  );

export function done(outcome: Said, reason: string): QuilletResult {
  return { kind: 'done', outcome, reason };
}

export function couldNot(request: QuilletRequest, sentence: Said, reason: string): QuilletResult {
  request.notice?.(sentence);
  return { kind: 'done', reason };
}

/** A request that fails never loses the user's words. */
export function typedAsSaid(request: QuilletRequest, body: string, sentence: Said): QuilletResult {
  request.notice?.(modelFailure(sentence));
  return { kind: 'refs', text: body, literals: [], reason: 'Quillet: the model did not answer' };
}
