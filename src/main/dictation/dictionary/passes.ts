// The personal dictionary on a dictation's text: its spellings go in, and new words come out. Nothing here may fail
// a dictation, and a private one teaches nothing.
import type { LexiconResult } from '../../../shared/data/lexicon.ts';
import { logger } from '../../core/log/logger.ts';
import { isIncognito } from '../../core/store/incognito.ts';
import { getSettings } from '../../core/store/settings.ts';
import { applyLexicon } from '../../language/lexicon/apply/apply-lexicon.ts';
import { logReplacements } from '../../language/lexicon/apply/audit-log.ts';
import { learnFromEdit, mayLearnSpelling } from '../../language/lexicon/learn/from-edit.ts';
import { learnFromText } from '../../language/lexicon/learn/from-text.ts';
import { learnPeople } from '../../language/lexicon/learn/people.ts';
import { announceLexicon, lexicon, lexiconOptions, saveLexicon } from '../../language/lexicon/loaded.ts';
import { CORRECTED_BY_USER, upsertEntry } from '../../language/lexicon/records/entries.ts';
import { resolveSpelling, type SpellingResult } from '../../language/text/repair/spelled-words.ts';

const log = logger('lexicon');
const spellingLog = logger('spelling');

function mayLearn(): boolean {
  return getSettings().personalDictionary && !isIncognito();
}

/** `stage` names the pass in the log. A terminal keeps the case of its words: "npm install typescript". */
export function applyDictionary(
  text: string,
  stage: string,
  keepsCase = false,
): Pick<LexiconResult, 'text' | 'fixes'> {
  if (!getSettings().personalDictionary || !text.trim()) return { text, fixes: [] };
  try {
    // The pass notes the words it meets in the dictionary it is given, and the real one is saved sooner or later.
    const dictionary = isIncognito() ? structuredClone(lexicon()) : lexicon();
    const result = applyLexicon(text, dictionary, { ...lexiconOptions(), keepsCase });
    logReplacements(stage, result.fixes);
    const { observations } = result;
    if (observations.length > 0) log.info(`${observations.length} word(s) may be misheard dictionary terms`);
    return result;
  } catch (error) {
    log.error('fix pass failed — leaving text untouched:', error);
    return { text, fixes: [] };
  }
}

function teachSpellings({ learned, lessons }: SpellingResult, said: string): void {
  for (const word of learned) {
    const correctsAHeardWord = lessons.some(({ to }) => to === word);
    if (mayLearnSpelling(word, said, correctsAHeardWord)) upsertEntry(lexicon(), word, CORRECTED_BY_USER);
    else
      spellingLog.info(
        `not learning a word of ${word.length} letters — a spelling on its own is not evidence enough`,
      );
  }
  for (const { from, to } of lessons) learnFromEdit(lexicon(), from, to, lexiconOptions());
  saveLexicon();
  announceLexicon();
}

/** Writes spelled-out letters as words, and teaches the dictionary those words. */
export function writeSpelledWords(text: string, asWritten: boolean): string {
  const spelling = resolveSpelling(text, asWritten);
  if (spelling.learned.length === 0) {
    if (spelling.text !== text) spellingLog.info('letters spelled out, written as a word');
    return spelling.text;
  }
  // It may be a password.
  const lengths = spelling.learned.map((word) => `${word.length} letters`).join(', ');
  spellingLog.info(`spelled out: ${lengths}`);
  try {
    if (mayLearn()) teachSpellings(spelling, text);
  } catch (error) {
    spellingLog.error('could not teach the dictionary:', error);
  }
  return spelling.text;
}

/** The caller saves the dictionary. */
export function learnFromDictation(text: string): void {
  if (!mayLearn() || !getSettings().learnFromDictation) return;
  try {
    const learned = learnFromText(lexicon(), text, lexiconOptions());
    if (learned.length > 0) log.info(`learned ${learned.length} word(s)`);
    learnPeople(text);
  } catch (error) {
    log.error('mining failed:', error);
  }
}

/** Saves what the passes counted and learned, and has an open dictionary show it. */
export function saveDictionary(): void {
  if (!mayLearn()) return;
  saveLexicon();
  announceLexicon();
}
