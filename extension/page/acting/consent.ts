// Where a press can settle whether a program gets access to an account.
import { isShown, lineage, selectAll } from '../elements/dom.ts';

/** Signing in comes before the page that asks. */
const SIGN_IN_FIELDS = 'input:is([type=password], [type=email], [autocomplete*=username])';
/** These show more, or choose among what is there. */
const LEADS_ON =
  '[target=_blank], [role=link], summary, select, textarea, input:not([type=submit], [type=image], [type=button])';
const COOKIES = ['id', 'class', 'aria-label'].map((name) => `[${name}*=cookie i]`).join();
/** Some pages are marked as a whole, such as by "has-cookies". */
const WHOLE_PAGE = 'html, body, :has(h1, main)';

const isCookieBanner = (control: Element) =>
  lineage(control).some((outer) => outer.matches(COOKIES) && !outer.matches(WHOLE_PAGE));

export const mayGrant = (control: Element) =>
  !control.matches(LEADS_ON) && !selectAll(SIGN_IN_FIELDS).some(isShown) && !isCookieBanner(control);
