// Whether a list goes on on other pages, and where those are.
import { exactly } from '../../../src/shared/agent/safety/phrases.ts';
import { isShown, selectAll, textOf } from '../elements/dom.ts';
import { nameOf } from '../elements/naming.ts';

const MAX_PAGES = 8;
const NEXT = [
  '(?:next|older)(?: (?:page|posts|entries|results))?|more results|(?:الصفحة )?التالية?',
  '(?:página )?siguiente|(?:page )?suivante?|weiter|nächste(?: seite)?|下一[页頁]|次へ|अगला',
].join('|');
/** With or without an arrow, which can also stand alone. */
const GOES_ON = exactly([`(?:${NEXT}) ?[›»→>]*`, '[›»→]']);
const NUMBERS = ':is([class*=paginat i], [class*=pager i], [aria-label*=paginat i], nav[aria-label*=page i])';

export interface MorePage {
  /** As its link is called. */
  name: string;
  url: string;
}

/** The next page first, then those that are linked by their numbers. */
export function morePages(): MorePage[] {
  const [here] = location.href.split('#');
  const links = selectAll('a[href]')
    .filter((link) => link instanceof HTMLAnchorElement)
    .filter((link) => link.protocol.startsWith('http') && link.href.split('#')[0] !== here && isShown(link));
  const next = links.filter((link) => link.relList.contains('next') || GOES_ON.test(nameOf(link)));
  const numbered = links.filter((link) => /^\d{1,4}$/.test(textOf(link)) && link.closest(NUMBERS));
  const byAddress = new Map([...next, ...numbered].toReversed().map((link) => [link.href, nameOf(link)]));
  return [...byAddress]
    .map(([url, name]) => ({ name, url }))
    .reverse()
    .slice(0, MAX_PAGES);
}
