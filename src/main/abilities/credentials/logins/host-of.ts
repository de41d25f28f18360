// The site that a saved login belongs to: the registrable domain of an address.
import { isIP } from 'node:net';
import { OPEN_TO_ANYBODY } from '../origins.ts';

/** Under a country's domain these are not sites themselves: example.co.uk. */
const SECOND_LEVELS = ['co', 'com', 'org', 'net', 'gov', 'ac', 'edu'];
const COUNTRY_CODE_LENGTH = 2;

/** Empty when there is none. An IP address stays whole, because no part of it names a site. */
export function hostOf(site: string | null | undefined): string {
  const text = site?.trim().toLowerCase() ?? '';
  const url = URL.parse(text.includes('://') ? text : `https://${text}`);
  const host = url?.hostname ?? text.replace(/^[a-z]+:\/\//, '').replace(/\/.*/, '');
  if (isIP(host)) return host;
  const labels = host.split('.').filter(Boolean);
  const isUnderCountry =
    SECOND_LEVELS.includes(labels.at(-2) ?? '') && labels.at(-1)?.length === COUNTRY_CODE_LENGTH;
  const isOpen = OPEN_TO_ANYBODY.has(labels.slice(-2).join('.'));
  return labels.slice(isUnderCountry || isOpen ? -3 : -2).join('.');
}
