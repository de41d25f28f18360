// The passes after the clean-up, which settle casing, punctuation, grammar and language.
import type { SurfaceKind } from '../../../../shared/text/format-mode.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { logger } from '../../../core/log/logger.ts';
import { LOCKED_BRANDS, PRODUCT_GLOSSARY } from '../../../language/lexicon/library/brands.ts';
import { lexicon } from '../../../language/lexicon/loaded.ts';
import { applyCase } from '../../../language/text/cues/casing.ts';
import { demoteFalseQuestions, markSureQuestions } from '../../../language/text/cues/questions.ts';
import { calmShouting } from '../../../language/text/cues/shouting.ts';
import { applyVoiceKeys } from '../../../language/text/format/keys.ts';
import { outerBreaks, saidEnds, type IsSaidEnd } from '../../../language/text/format/said-ends.ts';
import { formatShortDictation } from '../../../language/text/format/short-dictation.ts';
import { localCorrect } from '../../../language/text/grammar/local-correct.ts';
import { finishArabic } from '../../../language/text/language/finish-arabic.ts';
import { isOtherLatinLanguage } from '../../../language/text/language/other-latin.ts';
import { enforceLanguagePin } from '../../../language/text/language/language-pin.ts';
import { collapseDoubledDomains } from '../../../language/text/literals/addresses.ts';
import { protectLiterals } from '../../../language/text/literals/protect.ts';
import { modernWords } from '../../../language/text/words/modern-words.ts';
import {
  capitaliseNames,
  isUnmarked,
  writeSentences,
} from '../../../speech/transcription/unmarked/write-marks.ts';
import { applyDictionary, learnFromDictation, saveDictionary } from '../../dictionary/passes.ts';
import { languageForPasses } from '../../language/languages.ts';
import type { Release } from '../release.ts';

const arabicLog = logger('arabic');
const formatLog = logger('format');
const keyLog = logger('keys');
const grammarLog = logger('grammar');
const languageLog = logger('language');

type ProsePass = (text: string, release: Release, isSaid: IsSaidEnd) => string | Promise<string>;

function lowerShouting(text: string, { settings, data }: Release): string {
  const ownTerms = data.dictionary.map(({ term }) => term);
  return settings.smartFormatting ? calmShouting(text, ownTerms).text : text;
}

function useDictionaryAgain(cleaned: string, release: Release): string {
  const { text, fixes } = applyDictionary(cleaned, 'after cleanup');
  release.fixes.push(...fixes);
  return text;
}

function* protectedWords(): Generator<string> {
  yield* modernWords();
  yield* LOCKED_BRANDS;
  yield* PRODUCT_GLOSSARY.flatMap((term) => splitWords(term));
  for (const { canonical } of lexicon().entries) yield canonical;
}

async function checkGrammar(unchecked: string, release: Release): Promise<string> {
  const { settings, formatMode, recognised } = release;
  if (!settings.smartFormatting || formatMode === 'code') return unchecked;
  const language = languageForPasses(settings, release.language) ?? 'en';
  const lacksCapitals = isUnmarked(recognised);
  const { text, fixes, ms } = await localCorrect(unchecked, language, protectedWords(), lacksCapitals);
  const kinds = fixes.map(({ kind }) => kind).join(', ');
  if (kinds) grammarLog.info(`${fixes.length} local fix(es) in ${ms}ms: ${kinds}`);
  return lacksCapitals && !isOtherLatinLanguage(language) ? capitaliseNames(text) : text;
}

/** There nobody ends a sentence. */
const NO_SENTENCES: readonly (SurfaceKind | undefined)[] = ['search', 'code', 'terminal'];

/** Some recognisers write no marks, and not every model adds them. */
function writeMissingMarks(text: string, { settings, language, recognised, focus }: Release): string {
  const isOther = isOtherLatinLanguage(languageForPasses(settings, language));
  const isAsked = settings.smartFormatting && !NO_SENTENCES.includes(focus?.kind) && !isOther;
  return isAsked && isUnmarked(recognised) ? writeSentences(text) : text;
}

/** Questions are told by English words, which a French one lacks. */
function demoteQuestions(text: string, { settings, language }: Release, isSaid: IsSaidEnd): string {
  return isOtherLatinLanguage(languageForPasses(settings, language))
    ? text
    : markSureQuestions(demoteFalseQuestions(text, isSaid).text, isSaid);
}

function writeArabic(cleaned: string, _release: Release, isSaid: IsSaidEnd): string {
  const { text, changes } = finishArabic(cleaned, { isSaid });
  if (changes.length > 0) arabicLog.info(changes.join(', '));
  return text;
}

/** Not for verbatim text or a translation. */
const PROSE_PASSES: readonly ProsePass[] = [
  lowerShouting,
  writeMissingMarks,
  demoteQuestions,
  writeArabic,
  useDictionaryAgain,
  checkGrammar,
];

/** The words in which marks and breaks may have been said, or none where they are not to be carried out. */
function wordsWithMarks({ intent, settings }: Release): string {
  return settings.voiceCommandsEnabled ? protectLiterals(intent.text, intent.literals).text : '';
}

/** Snippets and literals are masked: they are to arrive exactly as they are. */
async function finishProse(release: Release): Promise<void> {
  const isSaid = saidEnds(wordsWithMarks(release));
  const masked = protectLiterals(release.finalText, release.intent.literals);
  let { text } = masked;
  for (const pass of PROSE_PASSES) {
    text = await pass(text, release, isSaid);
    release.correctFinalText(masked.restore(text));
    await release.pace();
  }
}

function pressSpokenKeys({ finalText, intent, settings }: Release): string {
  const masked = protectLiterals(finalText, intent.literals);
  const { text, applied } = applyVoiceKeys(masked.text, settings.voiceCommandsEnabled, intent.verbatim);
  if (applied.length === 0) return finalText;
  keyLog.info(applied.join(', '));
  return masked.restore(text);
}

function keepToPinnedLanguage({ finalText, pinnedLanguage }: Release): string {
  const { text, cut, folded } = enforceLanguagePin(finalText, pinnedLanguage);
  if (text !== finalText)
    languageLog.info(`pinned: cut ${cut} letter(s) in another alphabet, folded ${folded}`);
  return text;
}

function fitShortDictation(release: Release): string {
  const { finalText, focus, snippetTexts } = release;
  const isSaid = saidEnds(wordsWithMarks(release));
  const { text, changes } = formatShortDictation(finalText, focus?.kind, snippetTexts, isSaid);
  if (changes.length > 0) formatLog.info(`short dictation: ${changes.join(', ')}`);
  return text;
}

export async function finishText(release: Release): Promise<void> {
  const { translated, casing, settings, focus } = release;
  const isOrdinary = !release.intent.verbatim && !translated;
  if (isOrdinary) await finishProse(release);
  release.finalText = collapseDoubledDomains(release.finalText).text;
  if (!translated) learnFromDictation(release.finalText);
  saveDictionary();
  if (!translated) release.finalText = pressSpokenKeys(release);
  if (casing) {
    release.correctFinalText(applyCase(release.finalText, casing));
  } else if (isOrdinary && settings.smartFormatting) {
    release.correctFinalText(fitShortDictation(release));
  }
  if (!translated) release.correctFinalText(keepToPinnedLanguage(release));
  // A native field of one line takes what it is given only up to the first break. The box of a chat grows with its text.
  if (isOrdinary && (!focus?.singleLine || focus.kind === 'chat'))
    release.breaks = outerBreaks(wordsWithMarks(release));
}
