// The user's own words, and what they said about how the text should be written.
import { quotedList } from '../../../../shared/text/strings.ts';
import { logger } from '../../../core/log/logger.ts';
import { detectCasing } from '../../../language/text/cues/casing.ts';
import { readPolishCue } from '../../../language/text/cues/polish.ts';
import { detectStructure } from '../../../language/text/cues/structure.ts';
import { expandSnippets } from '../../../language/text/literals/snippets.ts';
import { isOtherLatinLanguage } from '../../../language/text/language/other-latin.ts';
import { languageForPasses } from '../../language/languages.ts';
import { applyDictionary, writeSpelledWords } from '../../dictionary/passes.ts';
import type { Release } from '../release.ts';

const caseLog = logger('case');
const formatLog = logger('format');
const polishLog = logger('polish');
const snippetLog = logger('snippets');

export function useDictionary(release: Release): void {
  const isTerminal = release.focus?.kind === 'terminal';
  const { text, fixes } = applyDictionary(release.text, 'raw transcript', isTerminal);
  release.fixes.push(...fixes);
  release.text = writeSpelledWords(text, isTerminal);
}

/** The intent is first read here, of the words without the cue. */
export function readCasingCue(release: Release): void {
  const casing = detectCasing(release.text);
  if (casing) caseLog.info(`"${casing.cue}" — ${casing.mode}`);
  release.casing = casing?.mode;
  release.continueWith(casing?.body ?? release.text);
}

/** "As bullet points", in place of the bare "bullet points". */
const FULL_REQUEST = /^(?:as|into|make|write|turn|give|put|number|list)\s/i;

export function readFormatCue(release: Release): void {
  const { intent, settings, language, text } = release;
  const structure = intent.verbatim ? undefined : detectStructure(text);
  if (!structure) return;
  // "Todos" is Spanish for all, and German has Bullet Points.
  const isOther = isOtherLatinLanguage(languageForPasses(settings, language));
  if (isOther && !FULL_REQUEST.test(structure.cue)) return;
  const { cue, mode, body } = structure;
  formatLog.info(`"${cue}" — ${mode} instead of ${release.formatMode}`);
  release.clip.formatMode = mode;
  release.clip.requestedCue = cue;
  if (body !== release.text) release.continueWith(body);
}

export function decidePolish(release: Release): void {
  if (release.intent.verbatim) return;
  const { wanted, body } = readPolishCue(release.text);
  release.clip.polish = wanted || release.settings.polishDictation;
  if (!wanted) return;
  polishLog.info('asked for out loud — editing this dictation rather than punctuating it');
  release.continueWith(body);
}

export function expandSpokenSnippets(release: Release): void {
  const { intent, data } = release;
  if (intent.verbatim || data.snippets.length === 0) return;
  const { text, applied, literals } = expandSnippets(intent.text, data.snippets);
  if (applied.length === 0) return;
  snippetLog.info(`expanded ${quotedList(applied)}`);
  release.snippetTexts = literals;
  release.intent = { ...intent, text, literals: [...intent.literals, ...literals] };
}
