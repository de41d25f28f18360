import { expect, test } from 'vitest';
import { isConsentPage } from './consent-page.ts';

test.each<[boolean, ...string[]]>([
  [
    true,
    'https://id.test/o/oauth2/consent',
    'https://id.test/login/oauth/authorize',
    'https://id.test/consent?returnUrl=%2Fconnect%2Fauthorize%3Fclient_id%3D7',
    'https://id.test/authorize?client_id=7&scope=mail',
  ],
  [
    false,
    'https://consent.test/cookies',
    'https://docs.test/oauth-apps/authorizing-oauth-apps',
    'https://docs.test/oauth2/scopes',
    'https://shop.test/login?returnUrl=%2Fbasket',
  ],
])('a program asks for access to an account: %s', (isConsent, ...addresses) => {
  expect(addresses.filter((address) => isConsentPage(address) !== isConsent)).toEqual([]);
});
