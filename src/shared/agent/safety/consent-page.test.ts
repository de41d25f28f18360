import { expect, test } from 'vitest';
import { asksInWords, isConsentPage } from './consent-page.ts';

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

test("a page can say itself that a program asks for access to what is somebody's own", () => {
  const asking = [
    'Club News wants to access your account. It will be able to read your mail.',
    'Slack is requesting permission to access the Acme workspace and your messages',
    'This app will be able to see and delete all your Google Drive files',
    'Kalender Plus möchte auf Ihr Google-Konto zugreifen',
    'يريد التطبيق الوصول إلى حسابك',
  ];
  const others = [
    'We would like to use your e-mail address to send you offers',
    'maps.test wants to know your location',
    'We use cookies to improve your visit',
    'Sign in to your account to read your messages',
  ];
  expect([...asking, ...others].filter(asksInWords)).toEqual(asking);
});
