// The clean-ups that run a little after start-up, when they no longer compete with the first windows.
import { logger } from '../../core/log/logger.ts';
import { nextTurn, pacer } from '../../core/process/pacer.ts';
import { readData } from '../../core/store/data/data-file.ts';
import { markAiReviewed, needsAiReview } from '../../core/store/data/markers.ts';
import { getSettings } from '../../core/store/settings.ts';
import { isEnglishWord } from '../text/words/spelling/unknown-words.ts';
import { warmWords } from '../text/words/warm.ts';
import { announceLexicon, lexicon, saveLexicon } from './loaded.ts';
import { formsOf } from './records/entries.ts';
import { sweepEverydayEntries, type Sweep } from './records/prune.ts';
import { reviewLexicon } from './review/review.ts';

const log = logger('lexicon');

const RULES_SHOWN = 3;

function saveAndAnnounce(): void {
  saveLexicon();
  announceLexicon();
}

function logDisarmed(spellings: readonly string[], what: string): void {
  if (spellings.length === 0) return;
  log.info(`${spellings.length} entr(ies) are ${what} and will no longer rewrite text`);
}

function logDeleted(rules: Sweep['rules']): void {
  if (rules.length === 0) return;
  const worst = rules
    .toSorted((first, second) => second.applied - first.applied)
    .slice(0, RULES_SHOWN)
    .map(({ from, to, applied }) => `"${from}" -> "${to}" (${applied}x)`);
  log.info(
    `deleted ${rules.length} rule(s) that replaced a real word with a non-word — worst: ${worst.join(', ')}`,
  );
}

export async function sweepDictionary(): Promise<void> {
  await warmWords();
  const giveWay = pacer();
  // The first read compares all spellings. Those that are normalised ahead, which the entries remember, shorten it.
  for (const entry of readData().lexicon) {
    formsOf(entry);
    await giveWay();
  }
  await nextTurn();
  // The first read tidies the dictionary, so the sweep and its saving wait for turns of their own.
  lexicon();
  await nextTurn();
  const { disarmed, junk, rules } = sweepEverydayEntries(lexicon(), isEnglishWord);
  if (disarmed.length + junk.length + rules.length === 0) return;
  await nextTurn();
  saveAndAnnounce();
  logDisarmed(disarmed, 'ordinary English');
  logDisarmed(junk, 'transcription debris rather than terms');
  logDeleted(rules);
}

/** Once for a data file. A pass that fails is left to the next launch. */
export async function reviewDictionaryOnce(): Promise<void> {
  if (!needsAiReview()) return;
  try {
    await reviewLexicon(getSettings(), lexicon(), saveAndAnnounce);
    markAiReviewed();
  } catch (error) {
    logger('vocabai').error('the review pass failed:', error);
  }
}
