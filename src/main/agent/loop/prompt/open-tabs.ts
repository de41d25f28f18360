// The tabs of the person's browser, told where the request may be about one of them.
import { phrases } from '../../../../shared/agent/safety/phrases.ts';
import type { OpenTab } from '../../../../shared/browser/tabs.ts';
import { cutWithEllipsis } from '../../../../shared/text/cut.ts';
import { counted } from '../../../../shared/text/strings.ts';

const MAX_SHOWN = 20;
const TITLE_CHARS = 80;
/** Half an address opens nothing, so a longer one is left out. */
const MAX_ADDRESS_CHARS = 200;

const SPEAKS_OF_BROWSER = phrases(
  [
    // "The article that I have open"
    'browser|chrome|edge|tabs?|web ?sites?|web ?pages?|sites?|pages?|links?|open',
  ],
  ['متصفح|كروم|تبويب|موقع|صفح[ةه]|صفحات|رابط|المفتوح|فاتح[ةه]'],
);

function tabLine({ tabId, title, url, active }: OpenTab): string {
  const name = JSON.stringify(cutWithEllipsis(title, TITLE_CHARS));
  return [`- ${tabId}`, name, url.length <= MAX_ADDRESS_CHARS && url, active && '(in front)']
    .filter(Boolean)
    .join(' ');
}

export function openTabsBlock(tabs: readonly OpenTab[], request: string): string {
  if (tabs.length === 0 || !SPEAKS_OF_BROWSER.test(request)) return '';
  const front = tabs.toSorted((one, other) => Number(other.active) - Number(one.active));
  const rest = tabs.length > MAX_SHOWN ? `, ${MAX_SHOWN} shown — tabs.list has them all` : '';
  return [
    `Open in the user's browser (${counted(tabs.length, 'tab')}${rest}), each with its tabId:`,
    ...front.slice(0, MAX_SHOWN).map(tabLine),
  ].join('\n');
}
