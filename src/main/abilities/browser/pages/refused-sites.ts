// Sites on which the agent may look, and press nothing.
import { liesAt } from '../../../../shared/browser/lies-at.ts';
import { hostOfUrl } from '../../credentials/origins.ts';

const BANKS = ['chase.com', 'bankofamerica.com', 'wellsfargo.com'];

/** Why nothing is pressed on the page, or null. */
export function siteRefusal(url: string): string | null {
  // With a final dot, a name still leads to the same site.
  const host = hostOfUrl(url).replace(/\.$/, '');
  return BANKS.some((bank) => liesAt(host, bank)) ? 'Banking - security policy: refuse automation' : null;
}
