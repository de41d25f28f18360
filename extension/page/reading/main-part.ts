// Where a person begins to read a page: below its menus, at the headline.
import { isShown, selectAll } from '../elements/dom.ts';
import { textOf } from '../elements/drawn-text.ts';

/** A shorter heading below the first level, such as "News", may name a section of the site. */
const MIN_HEADLINE_CHARS = 10;

const plainWords = (text: string) => ` ${text.replace(/[^\p{L}\p{N}]+/gu, ' ').trim()} `.toLowerCase();

/** The page's title repeats its headline, often beside the name of the site, which is shorter. */
function headline(scope: ParentNode): Element | undefined {
  const title = plainWords(document.title);
  const headings = selectAll('h1, h2, h3, h4', scope)
    .filter(isShown)
    .map((element) => ({ element, words: plainWords(textOf(element)) }))
    .filter(
      ({ element, words }) =>
        words.trim() && (element.localName === 'h1' || words.length > MIN_HEADLINE_CHARS),
    );
  const [named] = headings
    .filter(({ words }) => title.includes(words))
    .toSorted((one, other) => other.words.length - one.words.length);
  const ofFirstLevel = headings.filter(({ element }) => element.localName === 'h1');
  return (named ?? (ofFirstLevel.length === 1 ? ofFirstLevel[0] : undefined))?.element;
}

export function mainPart(): Element | undefined {
  const main = selectAll('main, [role=main]').find(isShown);
  return headline(main ?? document) ?? main;
}
