// What a request has the agent do that shows on the computer: something is fetched, sent, attached, played or written
// into a Google Doc.
import { either, openingWords, wholeWords } from '../../../../shared/text/phrases.ts';
import { ordersIn } from './orders.ts';
import { objectAfter, recipientOf } from './request-phrases.ts';

/** The rest of the same sentence, up to so many characters. */
const within = (characters: number) => String.raw`\b[^.!?]{0,${characters}}\b`;

export const GOOGLE_DOC = 'google docs?|g-?docs?|google document';
export const WORD_DOCUMENT = wholeWords('word|docx');
const WRITES_GOOGLE_DOC = openingWords(
  either('save|put|add|write|copy|export|paste|move|create|make|start') +
    within(80) +
    either(GOOGLE_DOC, 'doc (?:called|named|titled)'),
);

export function asksForGoogleDoc(text: string): boolean {
  return ordersIn(text).some((order) => WRITES_GOOGLE_DOC.test(order)) && !WORD_DOCUMENT.test(text);
}

const DOWNLOAD = openingWords('download(?:ing)?|re-?download');
const DOWNLOAD_AS_NOUN = wholeWords('download (?:speed|link|folder|page|button|url|size|history)');
const SAVE = openingWords('save');
const SAVES_A_FILE = openingWords(
  `save${within(40)}` +
    either(
      'file|image|picture|photo|screenshot|pdf|document|attachment|invoice|receipt|report|copy|video|audio|zip|csv',
    ),
);

export function asksToDownload(text: string): boolean {
  return !DOWNLOAD_AS_NOUN.test(text) && ordersIn(text).some((order) => DOWNLOAD.test(order));
}

/** What is to be downloaded or saved: the empty text when it has no name, and null when nothing is. */
export function thingToFetch(text: string): string | null {
  const orders = ordersIn(text);
  const [verb, isMeant] = asksToDownload(text) ? [DOWNLOAD, DOWNLOAD] : [SAVE, SAVES_A_FILE];
  if (!orders.some((order) => isMeant.test(order)) || (verb === SAVE && asksForGoogleDoc(text))) return null;
  return orders.map((order) => objectAfter(order, verb)).find(Boolean) ?? '';
}

const SENT = 'sent|e-?mailed|messaged|posted|published|forwarded|shared|submitted';
const SEND = openingWords(
  'send(?:ing)?|reply(?:ing)?|respond|forward(?:ing)?|e-?mail|message|dm',
  'post(?:ing)?|publish(?:ing)?|tweet|shar(?:e|ing)|submit(?:ting)?',
  // "I need this sent to Sam"
  String.raw`(?:get|have|need|want) (?:[^\s,]+ ){1,5}${either(SENT)}`,
);
/** They begin a request that gives no order at all. */
const NO_SENDING = openingWords(
  'share price|post office|submit button|forward (?:planning|slash)|e-?mail address',
);

/** A program that a file is taken on into is nobody who receives it. */
const TO_EDITOR = openingWords(
  `send(?:ing)?${within(60)}to (?:adobe )?` +
    either('premiere|capcut|cap cut|davinci|da vinci|resolve|after effects|express'),
);
/** Telegram shows a bot nothing of what arrived, so this is held to no proof, as "send it to me" is not. */
const TO_OWN_PHONE = openingWords(
  String.raw`(?:send(?:ing)?|forward|message|share)(?: (?!to\b)[^\s.!?]+){0,8} to my (?:own )?(?:phone|mobile|telegram)`,
);
/** The answer does that. */
const TO_THE_USER = openingWords(
  String.raw`\S+ (?:(?:it|them|these|those|that|this) )?(?:back )?(?:to )?(?:me|myself|us)`,
  String.raw`[^.!?]* to (?:me|myself|us)`,
  String.raw`[^.!?]* here(?=\s*$)`,
  // "What is the capital? Reply in one word"
  String.raw`(?:reply|respond) (?:only |just |briefly |please )*(?:in|with|only|yes|no)\b(?![^.!?]* to )`,
  // "Share your thoughts on this"
  String.raw`share your (?![^.!?]*\b(?:with|to)\b)`,
);

/** The orders to send somebody else something. */
function sendings(text: string): string[] {
  const others = [NO_SENDING, TO_EDITOR, TO_OWN_PHONE, TO_THE_USER];
  return ordersIn(text).filter((order) => SEND.test(order) && !others.some((pattern) => pattern.test(order)));
}

/** To whom the request has something sent: the empty text when they have no name, and null when nobody is. */
export function receiverIn(text: string): string | null {
  const orders = sendings(text);
  if (orders.length === 0) return null;
  return orders.map((order) => recipientOf(order, text)).find(Boolean) ?? '';
}

const ATTACH = openingWords('attach(?:ing)?|upload(?:ing)?|enclose');
/** "Email it to Sam with the photo attached" */
const WITH_ATTACHED = wholeWords('with (?:[^\\s,]+ ){1,5}(?:attached|enclosed)');
const ATTACHABLE = wholeWords(
  'files?|images?|picture|photos?|screenshots?|pdf|doc|document|attachment|invoice|receipt|report',
  'video|audio|zip|csv|it|this|that|them',
);

/** What is to be attached: the empty text when it has no name, and null when nothing is. */
export function thingToAttach(text: string): string | null {
  const orders = ordersIn(text).filter((order) => ATTACH.test(order));
  const isAsked = orders.length > 0 || sendings(text).some((order) => WITH_ATTACHED.test(order));
  if (!isAsked || !ATTACHABLE.test(text)) return null;
  return orders.map((order) => objectAfter(order, ATTACH)).find(Boolean) ?? '';
}

const PLAY = openingWords('play(?:ing)?|resume');
const FIGURE_OF_SPEECH = either(
  "devil'?s? advocate|it safe|along|down|up|dumb|hardball|catch-?up|games?",
  'a (?:part|role|joke|prank)|the (?:field|victim|fool)',
);
const PLAY_AS_FIGURE = new RegExp(String.raw`\bplay\s+${FIGURE_OF_SPEECH}`, 'i');
const PLAYABLE = wholeWords(
  'songs?|music|tracks?|album|playlist|podcast|radio|spotify|youtube|video|episode|audiobook|soundtrack|mix|station',
);
const CAPITALISED = String.raw`[A-Z][\w'’-]*`;
const PLAYS_TITLE = new RegExp(
  String.raw`^(?:play|resume)\s+(?:the\s+)?(${CAPITALISED}(?:\s+${CAPITALISED})*)`,
);
const MIN_TITLE_CHARS = 3;

/** What is to be played: the empty text when it has no name, and null when nothing is. */
export function thingToPlay(text: string): string | null {
  const order = ordersIn(text).find((each) => PLAY.test(each));
  if (!order || PLAY_AS_FIGURE.test(text)) return null;
  const isPlayable = PLAYABLE.test(text) || (PLAYS_TITLE.exec(order)?.[1] ?? '').length >= MIN_TITLE_CHARS;
  return isPlayable ? objectAfter(order, PLAY) : null;
}
