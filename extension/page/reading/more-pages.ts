// Whether what the page shows goes on on other pages, and where those are.
import { exactly } from '../../../src/shared/agent/safety/phrases.ts';
import { isShown, selectAll } from '../elements/dom.ts';
import { textOf } from '../elements/drawn-text.ts';
import { nameOf } from '../elements/naming.ts';

const MAX_PAGES = 8;
const NEXT = [
  '(?:next|older)(?: (?:page|posts|entries|results))?|more results|(?:الصفحة )?التالية?',
  '(?:página )?siguiente|(?:page )?suivante?|weiter|nächste(?: seite)?|下一[页頁]|次へ|अगला',
].join('|');
/** With or without an arrow, which can also stand alone. */
const GOES_ON = exactly([`(?:${NEXT}) ?[›»→>]*`, '[›»→]']);
const NUMBERS = ':is([class*=paginat i], [class*=pager i], [aria-label*=paginat i], nav[aria-label*=page i])';
/** "?page=2", "/page/2", "_2" */
const POSITION = /^[^\p{L}\p{N}]*[a-z]*[^\p{L}\p{N}]*(\d+)$/iu;
const MOST_PAGES = 100;

export interface MorePage {
  /** As its link is called. */
  name: string;
  url: string;
}

/** Pages are few, and lists that count their entries go on at round numbers. The numbers of articles are neither. */
function isPosition(text: string): boolean {
  const number = Number(POSITION.exec(text)?.[1] ?? NaN);
  return number <= MOST_PAGES || number % 5 === 0;
}

/** Where two addresses differ, with whole numbers. */
function difference(one: string, other: string): [string, string] {
  let start = 0;
  while (start < one.length && one[start] === other[start]) start++;
  const isDigit = (text: string, at: number) => /\d/.test(text[at] ?? '');
  if (isDigit(one, start) || isDigit(other, start)) while (isDigit(one, start - 1)) start--;
  let end = 0;
  while (end < Math.min(one.length, other.length) - start && one.at(-1 - end) === other.at(-1 - end)) end++;
  while (end > 0 && isDigit(one, one.length - end)) end--;
  return [one.slice(start, one.length - end), other.slice(start, other.length - end)];
}

/** Whether two addresses are pages of the same list or text: they differ in nothing but the place in it. */
function isSameList(here: URL, there: URL, saysNext: boolean): boolean {
  const address = ({ host, pathname, search }: URL) => host + pathname.replace(/\/$/, '') + search;
  const [from, to] = difference(address(here), address(there));
  if (isPosition(to) && (!from || isPosition(from))) return true;
  // Some lists go on after an entry that only they can read: "?after=t3_1kx".
  const changed = [...there.searchParams].filter(([key, value]) => here.searchParams.get(key) !== value);
  return (
    saysNext &&
    here.host + here.pathname === there.host + there.pathname &&
    here.searchParams.keys().every((key) => there.searchParams.has(key)) &&
    changed.every(([, value]) => !/^\d+$/.test(value))
  );
}

/** The next page first, then those that are linked by their numbers. */
export function morePages(): MorePage[] {
  const here = new URL(location.href);
  const links = selectAll('a[href]')
    .filter((link) => link instanceof HTMLAnchorElement)
    .filter((link) => link.protocol.startsWith('http') && link.href.split('#')[0] !== here.href.split('#')[0])
    .filter(isShown);
  const next = links.filter((link) => {
    const saysNext = link.relList.contains('next') || GOES_ON.test(nameOf(link));
    const isArrow = !/\p{L}/u.test(nameOf(link));
    return saysNext && isSameList(here, new URL(link.href), !isArrow);
  });
  const numbered = links
    .filter((link) => /^\d{1,4}$/.test(textOf(link)) && link.closest(NUMBERS))
    .filter((link) => isSameList(here, new URL(link.href), true));
  const byAddress = new Map([...next, ...numbered].toReversed().map((link) => [link.href, nameOf(link)]));
  return [...byAddress]
    .map(([url, name]) => ({ name, url }))
    .reverse()
    .slice(0, MAX_PAGES);
}
