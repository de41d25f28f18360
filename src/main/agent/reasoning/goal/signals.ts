// Small recognisers of what a step, a screen or a question means for the goal.
import { ACT_WORDS } from '../../../../shared/agent/safety/press.ts';
import { factsOf } from '../../../../shared/agent/tool-facts.ts';
import { either, wholeWords } from '../../../../shared/text/phrases.ts';

/** An order is sent like any other form. */
const SEND_WORDS = wholeWords(
  'send|sent|post|publish|reply|tweet|share|submit|forward|deliver|enter',
  ...ACT_WORDS.pay,
);

/** Whether a step reads as sending something. `description` says what it acted on. */
export function looksLikeSend(tool: string, description: string): boolean {
  return factsOf(tool)?.sends === 'presses' && SEND_WORDS.test(description);
}

const address = (site: string) => new RegExp(String.raw`^[ \t]*url:\s*https?://${site}(?:[/?#:]|\s*$)`, 'im');
const windowOf = (process: string) => new RegExp(String.raw`^[ \t]*window:.* — ${process}\s*$`, 'im');

const CHAT_SURFACES: readonly [RegExp, string][] = [
  [address(String.raw`web\.whatsapp\.[a-z.]+`), 'WhatsApp'],
  [address(String.raw`(?:www\.)?messenger\.com`), 'Messenger'],
  [address(String.raw`(?:(?:www|web|m)\.)?facebook\.com/messages`), 'Messenger'],
  [address(String.raw`(?:www\.)?instagram\.com/direct`), 'Instagram'],
  [windowOf(String.raw`WhatsApp(?:\.Root)?`), 'WhatsApp desktop'],
  [windowOf('Messenger'), 'Messenger desktop'],
];

/** The chat application that a page or window state shows, or the empty text. */
export function chatSurface(stateText: string): string {
  return CHAT_SURFACES.find(([pattern]) => pattern.test(stateText))?.[1] ?? '';
}

const YOU_WROTE = String.raw`(?:^|[\s"(\[:—-])you(?::\s|\s+\d{1,2}[:.]\d{2})`;
const RECEIPT = '"(?:sent|delivered|read|seen|seen by [^"]{0,40})"';
const OWN_MESSAGE = new RegExp(String.raw`\byou sent\b|${YOU_WROTE}|${RECEIPT}`, 'i');

/** Element numbers shift between two readings, so lines are compared without them. */
const unnumberedLines = (state: string) =>
  state.split('\n').map((line) => line.replace(/^\s*\[\d+\]/, '').trim());

/** Whether the later state shows a message of the user's own that the earlier one did not. */
export function outgoingAppeared(beforeState: string | null, afterState: string | null): boolean {
  const before = new Set(unnumberedLines(beforeState ?? ''));
  return unnumberedLines(afterState ?? '').some((line) => !before.has(line) && OWN_MESSAGE.test(line));
}

const PLAYING = wholeWords('playing');
const NOT_PLAYING = wholeWords('nothing (?:is )?playing|not playing|no media|paused|stopped');

const PLAYER_LINE =
  /^[ \t]*(?:title:\s*(?:▶|now playing|playing)\b.*|.*\bnow playing:?\s+(?!nothing|none)\S.*|\[\d+\] \S+ "pause(?: [^"]*)?".*)$/im;

/** The line in which a page's player says that it plays, or the empty text. */
export function playingOnPage(text: string): string {
  return PLAYER_LINE.exec(text)?.[0].trim() ?? '';
}

export function saysPlaying(statusText: string): boolean {
  return PLAYING.test(statusText) && !NOT_PLAYING.test(statusText);
}

const BLOCKERS = {
  robotChecks: '(?:re|h)?captcha|are you a robot|human verification',
  secondFactors: 'two(?: |-)factor|2fa|one(?: |-)time|otp|authenticator|(?:verification|security|sms) code',
  secrets:
    'password|passphrase|credentials?|(?:log in|login|sign in|sign-in) details|api key|secret key|token',
  payment: 'card|cvv|billing|payment details|bank details|iban|sort code',
  personalFacts: '(?:which|whose) account|your (?:address|phone|email address)|date of birth',
  noAccess: 'locked out|account is locked|suspended|access denied|no permission|not authori[sz]ed',
  irreversible: '(?:confirm|are you sure) you want|irreversible|cannot be undone|permanently delete',
};
const REAL_BLOCKER = wholeWords(...Object.values(BLOCKERS));

const GO_ON = either(
  'continue|proceed|go on|go ahead|keep going|carry on|try|start|click|press|open|look|search|scroll|read',
);
/** Leave for what the request has asked for already, and what looking at the screen answers. */
const OWN_WORK = wholeWords(
  `(?:shall|should|can|may) i (?:now )?${GO_ON}`,
  `(?:do you |would you )?(?:want|like) me to ${GO_ON}`,
  'which (?:of the |of these )?(?:buttons?|controls?|fields?|links?|icons?|elements?|tabs?|menus?)',
  'where (?:is|are|can i find) the (?:button|control|field|link|icon|menu|file|page)',
);

/** Whether a question can be answered by doing the work. All others are the user's: which Sara, which of two files. */
export function isOwnWork(question: string): boolean {
  return OWN_WORK.test(question) && !REAL_BLOCKER.test(question);
}
