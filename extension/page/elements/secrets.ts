// Fields that hold a password. What they hold never leaves the page.

import { liesAt } from '../../../src/shared/browser/lies-at.ts';
import { isSecurePage } from '../../../src/shared/browser/secure-page.ts';

const PASSWORD_FIELD = 'input:is([type=password], [autocomplete*=password i])';

/** "Show password" turns such a field into a plain one, so each is remembered from the first sight of it. */
const known = new WeakSet<Element>();

export function isSecret(element: Element): boolean {
  if (element.matches(PASSWORD_FIELD)) known.add(element);
  return known.has(element);
}

export function noteSecretFields(): void {
  for (const field of document.querySelectorAll(PASSWORD_FIELD)) known.add(field);
}

/** A saved password goes only into a password field of its own site, even when it lies in another site's page. */
export function checkMayHold(element: Element, { site, secret }: { site?: string; secret?: boolean }): void {
  const host = URL.parse(window.origin)?.hostname ?? '';
  if (site && !liesAt(host, site)) {
    throw new Error(`refused: that field belongs to ${host || 'no site'}, not to ${site}`);
  }
  if (site && !isSecurePage(window.origin)) throw new Error('refused: this page is open without https');
  if (secret && !isSecret(element)) throw new Error('refused: that is not a password field');
}
