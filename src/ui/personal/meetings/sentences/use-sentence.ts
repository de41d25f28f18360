// The main process sends its sentences about meetings whole, with names and numbers in them. To be translated, they are
// taken apart again by the patterns of the Arabic rows.
import { useCallback } from 'react';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import type { TextValues } from '../../../kit/language/phrase.ts';
import ROWS from './sentences.ar.ts';

const PLACEHOLDER = /\{(\w+)\}/;

const PATTERNS = Object.keys(ROWS)
  .filter((text) => PLACEHOLDER.test(text))
  .map((text) => {
    // Every second piece is a placeholder's name.
    const pieces = text.split(PLACEHOLDER);
    const source = pieces.map((piece, at) => (at % 2 === 1 ? '(.+?)' : RegExp.escape(piece))).join('');
    return { text, names: pieces.filter((_, at) => at % 2 === 1), pattern: new RegExp(`^${source}$`, 's') };
  });

/** The text that a sentence was made from, with what was put into it. */
export function takeApart(sentence: string): [text: string, values?: TextValues] {
  if (Object.hasOwn(ROWS, sentence)) return [sentence];
  for (const { text, names, pattern } of PATTERNS) {
    const found = pattern.exec(sentence);
    if (found) return [text, Object.fromEntries(names.map((name, at) => [name, found[at + 1] ?? '']))];
  }
  return [sentence];
}

/** Puts a sentence of the main process into the user's language. */
export function useSentence(): (sentence: string) => string {
  const t = useTranslate();
  return useCallback((sentence) => t(...takeApart(sentence)), [t]);
}
