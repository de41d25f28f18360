// The whole system prompt of a clean-up or a polish: the brief, then what is known of this speaker and this place.
import { resolveChoice } from '../../../../shared/language/languages.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { POLISH_SYSTEM_PROMPT } from '../../../language/text/cues/polish.ts';
import { languageRules, languagesInPlay } from '../../../language/text/language/language-rules.ts';
import type { CleanupContext } from '../../transcription/clip.ts';
import { continuationNote } from '../incremental/tail.ts';
import { correctionPrompt } from './correction-prompt.ts';

const MAX_RULES = 12;
/** Keeps an entry from breaking out of its line of the prompt. */
const PLAIN_TERM = /^[\p{L}\p{N} _\-.'"()@+]{1,64}$/u;

type LanguageSettings = Pick<Settings, 'language'>;

function languageRulesFor(text: string, settings: LanguageSettings): string {
  return languageRules(FLAGS.multilingual ? languagesInPlay(text, resolveChoice(settings.language)) : ['en']);
}

function joinBlocks(first: string, second: string): string {
  return second ? `${first}\n\n${second}` : first;
}

export function withLanguageRules(prompt: string, text: string, settings: LanguageSettings): string {
  return joinBlocks(prompt, languageRulesFor(text, settings));
}

export function withContinuation(prompt: string, passage = ''): string {
  return joinBlocks(prompt, continuationNote(passage));
}

/** Everything but the continuation note, which differs from window to window. */
export function basePrompt(
  settings: LanguageSettings,
  dictionary: readonly { term: string }[],
  clip: CleanupContext,
  text: string,
): string {
  const { formatMode = 'prose', hints, contextInstructions = '' } = clip;
  const terms = (hints?.terms ?? dictionary.map(({ term }) => term))
    .map((term) => term.trim())
    .filter((term) => PLAIN_TERM.test(term));
  const rules = hints?.rules.slice(0, MAX_RULES) ?? [];

  const blocks = [
    clip.polish
      ? withLanguageRules(POLISH_SYSTEM_PROMPT, text, settings)
      : correctionPrompt(formatMode, clip.requestedCue, languageRulesFor(text, settings), text),
  ];
  if (terms.length > 0) {
    blocks.push(
      `Use these terms exactly as written (do not rephrase, correct, or change their spelling/capitalization): ${terms.join(', ')}.`,
    );
  }
  if (rules.length > 0)
    blocks.push(`The speaker's known corrections, apply them silently: ${rules.join('; ')}.`);
  return blocks.join('\n\n') + contextInstructions;
}
