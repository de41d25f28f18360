// Fits a dictation of a few words to where it goes: a search box or a chat wants no closing full stop.
import { ARABIC_CHARACTER } from '../../../../shared/language/arabic.ts';
import type { SurfaceKind } from '../../../../shared/text/format-mode.ts';
import { sentencesOf } from '../../../../shared/text/sentences.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { anyOf } from '../../../../shared/text/word-sets.ts';
import { protectLiterals } from '../literals/protect.ts';
import type { IsSaidEnd } from './said-ends.ts';

const SHORT_WORDS = 6;
const FRAGMENT_WORDS = 4;

const NEVER_A_STOP: readonly SurfaceKind[] = ['search', 'terminal', 'code', 'chat'];
const NO_STOP_AFTER_A_FRAGMENT: readonly SurfaceKind[] = ['browser', 'files', 'unknown'];

const TOP_LEVEL_DOMAIN = anyOf(
  'com, net, org, io, ai, dev, app, co, me, gg, so, sh, tv, eg, sa, ae, uk, de, fr',
);
const ADDRESS = new RegExp(
  String.raw`(?<![\w.%+-]|(?<!:/)[/\\])([\w.%+-]+@)?((?:[A-Za-z0-9-]+\.)+${TOP_LEVEL_DOMAIN})\b`,
  'g',
);
const STOP_AFTER_ADDRESS = new RegExp(String.raw`\.${TOP_LEVEL_DOMAIN}\.$`, 'i');
const CLOSING_STOP = /(?:\.\.\.|…|(?<=[^.])\.)$/;
/** One of these makes the words a sentence rather than a fragment. */
const VERB_LIKE = new RegExp(
  String.raw`\b${anyOf(`
    is, are, was, were, be, been, do, does, did, have, has, had, can, could, will, would, should, shall, may, might,
    must, let, make, go, get, give, take, send, call, tell, open, close, show, find, try, use, need, want, like, know,
    think, see, look, come, keep, stop, start, run, check, add, put, turn, i'm, it's, that's, don't, can't, won't, i,
    you, we, they, he, she`)}\b`,
  'i',
);

/** Whether a whole sentence ends in a full stop there. */
export function takesClosingStop(surface: SurfaceKind = 'unknown'): boolean {
  return !NEVER_A_STOP.includes(surface);
}

/** A few words that make no sentence. "Call Sam. Thanks." has an end within. */
export function isFragment(text: string): boolean {
  return splitWords(text).length <= FRAGMENT_WORDS && !VERB_LIKE.test(text) && sentencesOf(text).length < 2;
}

/** `kept` are texts in it that stay as they are. So does a full stop that was said. */
export function formatShortDictation(
  text: string,
  surface: SurfaceKind = 'unknown',
  kept: readonly string[] = [],
  isSaid: IsSaidEnd = () => false,
): { text: string; changes: string[] } {
  const changes: string[] = [];
  const words = splitWords(text).length;
  if (words === 0 || words > SHORT_WORDS || ARABIC_CHARACTER.test(text)) return { text, changes };

  const masked = protectLiterals(text.trim(), kept);
  let result = masked.text.replace(ADDRESS, (_, mailbox: string | undefined, domain: string) => {
    if (domain !== domain.toLowerCase()) changes.push('address lower case');
    return (mailbox ?? '') + domain.toLowerCase();
  });
  if (STOP_AFTER_ADDRESS.test(result)) {
    result = result.slice(0, -1);
    changes.push('no stop after an address');
  }
  const wantsNoStop =
    !takesClosingStop(surface) || (NO_STOP_AFTER_A_FRAGMENT.includes(surface) && isFragment(result));
  const unstopped = result.replace(CLOSING_STOP, '').trimEnd();
  if (wantsNoStop && unstopped !== result && !isSaid(unstopped, '.')) {
    result = unstopped;
    changes.push(`no closing stop in ${surface}`);
  }
  if (changes.length === 0) return { text, changes };
  result = masked.restore(result);
  // A closing line break is a spoken Enter, which must still be pressed.
  return { text: text.endsWith('\n') ? `${result}\n` : result, changes };
}
