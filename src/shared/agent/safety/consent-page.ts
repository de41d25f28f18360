// Pages that ask whether a program may use one of the person's accounts (OAuth). They are told by what the protocol puts
// into an address, or by the question itself, since their buttons are called what those of cookie banners are.
import { phrases } from './phrases.ts';

const ASKS_FOR_ACCESS = ['response_type', 'redirect_uri', 'request_uri', 'scope'];
/** What comes after the first page of a request can leave all but the program's id out. */
const STEP_OF_REQUEST = /oauth|\/authori[sz]e|consent/i;
/** The step at which the person decides. Some sites keep the rest of the request to themselves. */
const DECIDES = /\/oauth2?(?:\/[^/]+)*\/(?:consent|authori[sz]e|approve|approval|grant)\/?$/i;
/** Where the code is entered that a device or a program in a terminal shows. */
const TAKES_DEVICE_CODE = /\/(?:login|oauth2?)\/device(?:\/|$)|\/device(?:login|auth)?\/?$/i;

export function isConsentPage(address: string): boolean {
  const url = URL.parse(address);
  if (!url || !/^https?:$/.test(url.protocol)) return false;
  const { pathname, searchParams } = url;
  if (searchParams.has('consent_challenge') || searchParams.has('user_code')) return true;
  if (TAKES_DEVICE_CODE.test(pathname) || DECIDES.test(pathname)) return true;
  // The request can also be what the page goes back to.
  const goesBack = searchParams.values().some((value) => /[?&]client_id=/.test(value));
  if (goesBack && STEP_OF_REQUEST.test(pathname)) return true;
  return (
    searchParams.has('client_id') &&
    (STEP_OF_REQUEST.test(pathname) || ASKS_FOR_ACCESS.some((name) => searchParams.has(name)))
  );
}

/** What somebody else could read or do in the person's name. */
const OWNED =
  'account|e-?mails?|mail(?:box)?|inbox|messages|contacts|calendars?|drive|files|photos|posts|repositories|workspace';
const ASKS_IN_WORDS = phrases(
  [
    `(?<!we )(?:wants?|would like|asks|is asking|requests|is requesting) (?:[^.!?]{0,60} )?(?:access|use|read|manage|control|connect|permission)(?: [^.!?]{0,60})? your (?:[\\w-]+ ){0,2}(?:${OWNED})`,
    `will be able to [^.!?]{0,80}your (?:[\\w-]+ ){0,2}(?:${OWNED})`,
    'möchte [^.!?]{0,60}ihr (?:[\\w-]+-)?konto [^.!?]{0,20}(?:zugreifen|verwenden)',
    '(?:souhaite|veut) (?:accéder|utiliser) [^.!?]{0,40}votre compte',
    'quiere (?:acceder|usar) [^.!?]{0,40}tu cuenta',
  ],
  ['[يت](?:ريد|طلب) [^.!؟]{0,60}(?:الوصول|استخدام)[^.!؟]{0,40}(?:حسابك|بريدك|رسائلك|ملفاتك)'],
);

/** Whether a page asks there, in its own words, for access to something of the person's. */
export const asksInWords = (said: string) => ASKS_IN_WORDS.test(said);

const REFUSALS = [
  "cancel|deny|decline|refuse|reject|disallow|don['’]t|no\\b|not now|back\\b|close|keep|skip|dismiss|later",
  'cancelar|denegar|rechazar|annuler|refuser|non\\b|abbrechen|ablehnen|nein\\b|zurück',
  '[إا]لغاء|رفض|لا(?!\\p{L})|رجوع|取消|拒[绝絕否]|キャンセル|拒否|रद्द|अस्वीकार',
].join('|');
const REFUSES = new RegExp(`^\\s*(?:${REFUSALS})`, 'iu');

/**
 * For `Press.grants`: the site to whose account a press of that name gives a program access, by the address of the page or by
 * what it says there.
 */
export function accessGivenBy(name: string, address: string, said = ''): { grants?: string } {
  const isAsked = isConsentPage(address) || asksInWords(said);
  return isAsked && !REFUSES.test(name) ? { grants: URL.parse(address)?.hostname } : {};
}
