// Sign-in pages that only the person can get past.

const NEEDS_YOU: readonly { pattern: RegExp; what: string }[] = [
  {
    pattern:
      /windows hello|use your (?:pin|fingerprint|face)|touch id|face id|biometric|security key|passkey/i,
    what: 'it wants Windows Hello, a PIN, a fingerprint or a passkey. Those exist to prove a person is present, so nothing here can answer one — do it yourself and tell me when to carry on',
  },
  {
    pattern:
      /(?:code|otp|verification).{0,30}(?:text|sms|phone|mobile)|authenticator app|approve.{0,20}(?:sign.?in|request)/i,
    what: 'it wants a code from your phone or your authenticator app, which I cannot see',
  },
  {
    pattern: /captcha|verify you are human|i['’]m not a robot|are you a robot/i,
    what: 'there is a CAPTCHA, which I am not allowed to solve',
  },
];

/** What the page wants of the person, or null. */
export function needsYou(pageText: string): string | null {
  return NEEDS_YOU.find(({ pattern }) => pattern.test(pageText))?.what ?? null;
}
