// Replaces the user's spoken trigger phrases with their stored texts.
import { anySpelling, foldLetters, hasArabic } from '../../../../shared/language/arabic.ts';
import type { Snippet } from '../../../../shared/data/app-data.ts';

export interface ExpandedSnippets {
  text: string;
  /** The trigger phrases that matched, as stored. */
  applied: string[];
  /** Their expansions, to be masked from later passes. */
  literals: string[];
}

const SNIPPET_PLACEHOLDER = /\u0002S(\d+)\u0003/g;

/** What has to be said of a trigger phrase, whatever its marks. */
const triggerWords = (phrase: string) => foldLetters(phrase).match(/[\p{L}\p{N}]+/gu) ?? [];

export function isSameTrigger(first: string, second: string): boolean {
  const [one, other] = [first, second].map((phrase) => triggerWords(phrase).join(' ').toLowerCase());
  return one === other;
}

function triggerPattern(words: readonly string[]): RegExp {
  const phrase = words
    .map((word) => (hasArabic(word) ? anySpelling(word) : word))
    .join(String.raw`[^\p{L}\p{N}]+`);
  return new RegExp(String.raw`(?<![\p{L}\p{N}\u0002])${phrase}(?![\p{L}\p{N}])([.!?]?)`, 'giu');
}

/** The mark after a trigger goes with it, but not where it keeps an address from the sentence that follows. */
function insert(masked: string, trigger: RegExp, placeholder: string, expansion: string): string {
  const isOpen = /[\p{L}\p{N}]$/u.test(expansion) && !expansion.includes('\n');
  return masked.replace(trigger, (found: string, mark: string, at: number) => {
    const goesOn = masked.slice(at + found.length).trim() !== '';
    return placeholder + (isOpen && goesOn ? mark : '');
  });
}

export function expandSnippets(
  text: string,
  snippets: readonly Pick<Snippet, 'triggerPhrase' | 'expansionText'>[],
): ExpandedSnippets {
  const longestFirst = snippets
    .map(({ triggerPhrase, expansionText }) => ({
      triggerPhrase,
      words: triggerWords(triggerPhrase),
      expansion: expansionText.trim(),
    }))
    .filter(({ words, expansion }) => words.length > 0 && expansion !== '')
    .sort((first, second) => second.words.length - first.words.length);

  // Placeholders stand in until the end, so that no expansion is searched for other triggers.
  const applied: string[] = [];
  const expansions: string[] = [];
  let masked = text;
  for (const { triggerPhrase, words, expansion } of longestFirst) {
    const placeholder = `\u0002S${expansions.length}\u0003`;
    const replaced = insert(masked, triggerPattern(words), placeholder, expansion);
    if (replaced === masked) continue;
    masked = replaced;
    applied.push(triggerPhrase);
    expansions.push(expansion);
  }
  return {
    text: masked.replace(
      SNIPPET_PLACEHOLDER,
      (placeholder, number: string) => expansions[Number(number)] ?? placeholder,
    ),
    applied,
    literals: [...new Set(expansions)],
  };
}
