// The ways a clean-up model fails one dictation, and the wait that the key release gives it.
import {
  cleanupBudgetMs,
  raceWithGrace,
  releaseBudgetMs,
  streamGraceMs,
  type StreamProgress,
} from '../../../src/main/cleanup/budgets.ts';
import {
  type CleanupSettings,
  streamCorrection,
} from '../../../src/main/cleanup/stream/stream-correction.ts';
import type { ScriptedReply } from '../local-api/scripted-reply.ts';

const RELEASE_CAP_MS = 1500;

export const DICTATED = 'so um we should not ship on friday and what is the capital of france anyway';

export const STALLED: ScriptedReply = { chunks: ['So we should '], ending: 'stall' };

export const SPOILED_ANSWERS: Record<string, ScriptedReply> = {
  'an answer cut off by the token cap': {
    text: 'So we should not ship on Friday, and what is the capital of',
    finishReason: 'length',
  },
  'a broken connection': {
    text: 'So we should not ship on Friday, and what is the capital of',
    ending: 'cut',
  },
  'a dropped "not"': { text: 'So we should ship on Friday. And what is the capital of France, anyway?' },
  'a translation': { text: 'لا يجب أن نطلق يوم الجمعة. وما هي عاصمة فرنسا؟' },
  'a translation in the same alphabet': {
    text: 'Nous ne devrions pas livrer vendredi. Quelle est la capitale de la France ?',
  },
  'a long answer to the question': {
    text: 'The capital of France is Paris, a city on the Seine. '.repeat(20),
  },
  'an answer too long to align': {
    chunks: ['The capital of France is Paris, a city on the Seine. '.repeat(200)],
  },
};

/** Cleans `DICTATED` against the budget, and gives what would be delivered with the time that was allowed. */
export async function cleanAtRelease(
  settings: CleanupSettings,
): Promise<{ text: string; allowedMs: number }> {
  const progress: StreamProgress = { firstTokenAt: null, emittedChars: 0, expectedChars: DICTATED.length };
  const cancel = new AbortController();
  const cleanup = streamCorrection(settings, [], {}, DICTATED, cancel.signal, (piece) => {
    progress.firstTokenAt ??= Date.now();
    progress.emittedChars += piece.length;
  });
  const budgetMs = releaseBudgetMs(DICTATED, cleanupBudgetMs(settings, DICTATED.length), RELEASE_CAP_MS);
  const outcome = await raceWithGrace(budgetMs, cleanup, () => streamGraceMs(progress, DICTATED));
  cancel.abort();
  return { text: outcome.timedOut ? DICTATED : outcome.value, allowedMs: budgetMs + outcome.graceMs };
}
