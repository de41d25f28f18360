// The ways a clean-up model fails one dictation, and the wait that the key release gives it.
import { streamGraceMs, type StreamProgress } from '../../../src/main/speech/cleanup/budgets.ts';
import {
  type CleanupSettings,
  streamCorrection,
} from '../../../src/main/speech/cleanup/stream/stream-correction.ts';
import { correctionBudgetMs, raceDeadline } from '../../../src/main/dictation/cleanup/deadline.ts';
import type { ScriptedReply } from '../local-api/scripted-reply.ts';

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
  'an answer to the speaker': { text: 'I cannot help with shipping, but the capital of France is Paris.' },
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
  const clean = (signal: AbortSignal) =>
    streamCorrection(settings, [], {}, DICTATED, signal, (piece) => {
      progress.firstTokenAt ??= Date.now();
      progress.emittedChars += piece.length;
    });
  const budgetMs = correctionBudgetMs(settings, DICTATED);
  const stream = { progress, text: DICTATED };
  const startedAt = Date.now();
  const text = await raceDeadline(budgetMs, DICTATED, new AbortController().signal, clean, stream);
  const graceMs = Date.now() - startedAt < budgetMs ? 0 : streamGraceMs(progress, DICTATED);
  return { text, allowedMs: budgetMs + graceMs };
}
