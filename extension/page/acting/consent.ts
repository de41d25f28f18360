// Whether a press gives a program access to an account.
import {
  asksForOthers,
  asksInWords,
  isConsentPage,
  turnsDown,
} from '../../../src/shared/agent/safety/consent-page.ts';
import { isShown, lineage, selectAll } from '../elements/dom.ts';
import { nameOf } from '../elements/naming.ts';
import { aroundOf } from './beside.ts';

/** Signing in comes before the page that asks. */
const SIGN_IN_FIELDS = 'input:is([type=password], [type=email], [autocomplete*=username])';
/** These show more, or choose among what is there. */
const LEADS_ON =
  '[target=_blank], [role=link], summary, select, textarea, input:not([type=submit], [type=image], [type=button])';
const COOKIES = ['id', 'class', 'aria-label'].map((name) => `[${name}*=cookie i]`).join();
/** Some pages are marked as a whole, such as by "has-cookies". */
const WHOLE_PAGE = 'html, body, :has(h1, main)';
/** How many pages can lie between the request and the question, for signing in. */
const STEPS_BETWEEN = 5;

/** Some sites ask on a page whose own address says nothing. */
function wasAskedLately(): boolean {
  const at = navigation.currentEntry?.index ?? 0;
  const before = navigation.entries().slice(Math.max(0, at - STEPS_BETWEEN), at);
  return before.some(({ url }) => asksForOthers(url ?? ''));
}

export const isCookieBanner = (control: Element) =>
  lineage(control).some((outer) => outer.matches(COOKIES) && !outer.matches(WHOLE_PAGE));

export function givesAccess(control: Element): boolean {
  const isAsked = isConsentPage(location.href) || wasAskedLately() || asksInWords(aroundOf(control).beside);
  if (!isAsked) return false;
  if (control.matches(LEADS_ON) || turnsDown(nameOf(control))) return false;
  if (selectAll(SIGN_IN_FIELDS).some(isShown)) return false;
  return !isCookieBanner(control);
}
