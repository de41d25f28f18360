// How often, and for how long, a provider is asked: a row for each kind of call. `askInTurn` follows them.
import { MINUTE_MS, SECOND_MS } from '../../../shared/basics/time.ts';

/** How often one model is asked: usually, and after an answer with that status. */
interface Tries {
  usual: number;
  [status: number]: number;
}

export interface AskPolicy {
  tries: Tries;
  /** For everything, waits included, but a streamed answer only has to begin in it. Without one, each try has limits of its own. */
  deadlineMs?: number;
  /** A call that is in the air at the deadline may still answer. */
  takesLateAnswers?: boolean;
  /** What a route may take while another waits behind it. */
  routeMs?: number;
  /** The share of its route's time that a model gets while another of that route waits. */
  modelShare?: number;
  /** How long the caller waits, where that depends on more than the kind of call. No wait for a next try goes past it. */
  patienceMs?: number;
  /** The waits between the tries, where the answer names none. They are shorter when there is little time. */
  backOff?: { firstMs: number; longestMs: number };
}

const TRIES: Tries = { usual: 2 };
const ONCE: Tries = { usual: 1 };
/** Of a dictation, whether it is only tidied or polished too. */
const CLEANUP_TRIES: Tries = { ...TRIES };

export const ASK = {
  speech: { tries: TRIES, deadlineMs: 15 * SECOND_MS },
  liveSpeech: { tries: ONCE, deadlineMs: 4 * SECOND_MS },
  meetingPiece: {
    tries: { usual: 3 },
    deadlineMs: MINUTE_MS,
    takesLateAnswers: true,
    backOff: { firstMs: 500, longestMs: 5000 },
  },
  cleanup: { tries: CLEANUP_TRIES, deadlineMs: 5 * SECOND_MS, routeMs: 2500 },
  polish: { tries: CLEANUP_TRIES, deadlineMs: 12 * SECOND_MS, routeMs: 9 * SECOND_MS, modelShare: 0.65 },
  translation: { tries: TRIES, deadlineMs: 5 * SECOND_MS, takesLateAnswers: true },
  fix: { tries: TRIES, deadlineMs: 20 * SECOND_MS, routeMs: 9 * SECOND_MS },
  rewrite: { tries: TRIES, deadlineMs: 10 * SECOND_MS, takesLateAnswers: true },
  spokenCommand: { tries: TRIES, deadlineMs: 2500 },
  seams: { tries: ONCE, deadlineMs: 2500, takesLateAnswers: true },
  misheard: { tries: ONCE },
  spellings: { tries: ONCE, deadlineMs: 25 * SECOND_MS },
  json: { tries: TRIES, deadlineMs: 45 * SECOND_MS },
  // Without its answer a part of the meeting is missing, so it outlasts a fault of a few seconds. A model on the user's own
  // computer may read an hour's talk for longer than a minute before it begins.
  writeUp: {
    tries: { usual: 3 },
    deadlineMs: 90 * SECOND_MS,
    backOff: { firstMs: 3 * SECOND_MS, longestMs: 8 * SECOND_MS },
  },
  code: { tries: ONCE, deadlineMs: 13 * SECOND_MS, routeMs: 4 * SECOND_MS },
  writing: { tries: ONCE, deadlineMs: 39 * SECOND_MS, routeMs: 9 * SECOND_MS },
  agent: { tries: TRIES },
} satisfies Record<string, AskPolicy>;
