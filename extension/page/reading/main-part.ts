// Where a person begins to read a page: below its menus, at the headline.
import { isShown, selectAll } from '../elements/dom.ts';
import { textOf } from '../elements/drawn-text.ts';

/** A shorter heading below the first level, such as "News", may name a section of the site. */
const MIN_HEADLINE_CHARS = 10;

const plainWords = (text: string) => ` ${text.replace(/[^\p{L}\p{N}]+/gu, ' ').trim()} `.toLowerCase();

/** In a list, the title of an entry may well say what was searched for. */
function leadsElsewhere(heading: Element): boolean {
  const link = heading.closest('a[href]') ?? heading.querySelector('a[href]');
  return (
    link instanceof HTMLAnchorElement && link.pathname + link.search !== location.pathname + location.search
  );
}

interface Heading {
  element: Element;
  words: string;
}

function headingsIn(scope: ParentNode): Heading[] {
  return selectAll('h1, h2, h3, h4', scope)
    .filter((element) => isShown(element) && !leadsElsewhere(element))
    .map((element) => ({ element, words: plainWords(textOf(element)) }))
    .filter(({ words }) => words.trim());
}

/** The page's title repeats its headline, often beside the name of the site, which is shorter. */
function headline(headings: readonly Heading[]): Element | undefined {
  const ofFirstLevel = headings.filter(({ element }) => element.localName === 'h1');
  const title = plainWords(document.title);
  const [named] = headings
    .filter((heading) => ofFirstLevel.includes(heading) || heading.words.length > MIN_HEADLINE_CHARS)
    .filter(({ words }) => title.includes(words))
    .toSorted((one, other) => other.words.length - one.words.length);
  return (named ?? (ofFirstLevel.length === 1 ? ofFirstLevel[0] : undefined))?.element;
}

export function mainPart(): Element | undefined {
  const main = selectAll('main, [role=main]').find(isShown);
  const inMain = main ? headingsIn(main) : [];
  return headline(inMain.length > 0 ? inMain : headingsIn(document)) ?? main;
}
