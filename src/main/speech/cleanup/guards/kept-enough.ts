// The last, coarse check on a finished clean-up: is most of the dictation still there?
import { countWords } from '../../../../shared/text/letters.ts';

/** A shorter dictation can be mostly fillers. */
const MIN_JUDGED_WORDS = 12;

export function cleanupKeptEnough(
  said: string,
  cleaned: string,
  minShare = 0.6,
): { ok: boolean; share: number } {
  const saidWords = countWords(said);
  const share = saidWords === 0 ? 1 : countWords(cleaned) / saidWords;
  return { ok: saidWords < MIN_JUDGED_WORDS || share >= minShare, share };
}
