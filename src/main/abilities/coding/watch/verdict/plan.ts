// Whether the items of the plan in a job's brief are mentioned in what came of it.
import { wordSet } from '../../../../../shared/text/word-sets.ts';

const MAX_ITEMS = 20;
const MAX_WORDS = 8;

const ITEM = /^\s*(?:\d{1,2}[.)]|[-*•]|- *\[[ xX]\]) +(\S.{2,})$/;
const KEY_WORD = /[\p{L}\p{N}_]{4,}/gu;
const STOP_WORDS = wordSet(
  `the a an and or to of in on for with from into this that these those it its be is are was were by as at add make use
  new also then all each any some file files code page app should must can will please`,
);

/** A single item is no plan. */
export function planItems(goal: string): string[] {
  const items = goal.split(/\r?\n/).flatMap((line) => ITEM.exec(line)?.[1]?.trim() ?? []);
  return items.length < 2 ? [] : items.slice(0, MAX_ITEMS);
}

function keyWords(item: string): string[] {
  const words = new Set(item.toLowerCase().match(KEY_WORD));
  return [...words].filter((word) => !STOP_WORDS.has(word)).slice(0, MAX_WORDS);
}

/** The items of which `text` holds no key word. */
export function planCoverage(items: readonly string[], text: string): string[] {
  const lower = text.toLowerCase();
  return items.filter((item) => {
    const words = keyWords(item);
    return words.length > 0 && !words.some((word) => lower.includes(word));
  });
}
