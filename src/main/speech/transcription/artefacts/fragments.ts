// Dotted scraps such as ".the .and" or "a.b.c.d", which a recogniser writes when it is guessing.
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { splitWords } from '../../../../shared/text/strings.ts';

const ONLY_DOTS = String.raw`\.+`;
const DOTTED_WORDS = String.raw`\.*(?:\.[\p{L}\p{N}]{1,10})+\.?`;
const DOTTED_LETTERS = String.raw`\p{L}{0,3}(?:\.\p{L}){3,}\.?`;
const DOTTED_PAIR = String.raw`\p{L}{1,4}\.\p{L}{1,4}\.?`;
const FRAGMENT = new RegExp(`^(?:${ONLY_DOTS}|${DOTTED_WORDS}|${DOTTED_LETTERS}|${DOTTED_PAIR})$`, 'u');
const ABBREVIATION = /^(?:e\.g|i\.e|a\.m|p\.m|u\.s|u\.k|n\.b)\.?$/i;

export function isFragmentToken(token: string): boolean {
  const bare = trimEndOf(token, /[,;:!?]/);
  return FRAGMENT.test(bare) && !ABBREVIATION.test(bare);
}

/** `share` is the fragments' share of all tokens. */
export function splitFragments(text: string): { text: string; removed: string[]; share: number } {
  const tokens = splitWords(text);
  const removed = tokens.filter(isFragmentToken);
  const rest = tokens.filter((token) => !isFragmentToken(token)).join(' ');
  return {
    text: rest.replace(/^[\s,;:.]+/, ''),
    removed,
    share: tokens.length > 0 ? removed.length / tokens.length : 0,
  };
}
