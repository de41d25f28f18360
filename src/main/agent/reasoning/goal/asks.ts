// What a request asks for that shows on the computer: something is fetched, sent, attached, played or written into a
// Google Doc. Each has its words, and those that only look like them.
import { blankOut, either, wholeWords } from '../../../../shared/text/phrases.ts';
import { objectAfter, recipientOf } from './request-phrases.ts';

/** The rest of the same sentence, up to so many characters. */
const within = (characters: number) => String.raw`\b[^.!?]{0,${characters}}\b`;

export const GOOGLE_DOC = 'google docs?|g-?docs?|google document';
export const WORD_DOCUMENT = wholeWords('word|docx');
const WRITES_GOOGLE_DOC = wholeWords(
  either('saves?|saving|put|add|write|copy|export|paste|move|create|make|start') +
    within(80) +
    either(GOOGLE_DOC, 'doc (?:called|named|titled)'),
);

export function asksForGoogleDoc(text: string): boolean {
  return WRITES_GOOGLE_DOC.test(text) && !WORD_DOCUMENT.test(text);
}

const ALREADY_FETCHED = wholeWords(
  "(?:(?:i|we)(?:'?ve| have)?|you(?:'?ve| have)) (?:(?:just|already|recently) )?(?:downloaded|saved)",
);
const DOWNLOAD = wholeWords('download(?:s|ing|ed)?|re-?download');
const OF_A_DOWNLOAD = 'speed|link|folder|page|button|url|size|history';
const DOWNLOAD_AS_NOUN = wholeWords(`download (?:${OF_A_DOWNLOAD})`);
/** "Stop the download", "open the downloaded file" */
const EARLIER_DOWNLOAD = wholeWords(
  '(?:stop|cancel|pause|abort|delete|remove|clear|find|open|where did) (?:the|my|this|that|all) downloads?' +
    `(?! (?:${OF_A_DOWNLOAD}))`,
  '(?:the|my|this|that|these|those|all) downloaded',
);
/** The folder's name is no verb. */
const DOWNLOADS_FOLDER = wholeWords('downloads (?:folder|directory)|(?:my|the|in|into|to|from) downloads');
const SAVE = wholeWords('save');
const SAVES_A_FILE = wholeWords(
  `save${within(40)}` +
    either(
      'file|image|picture|photo|screenshot|pdf|document|attachment|invoice|receipt|report|copy|video|audio|zip|csv',
    ),
);

const askedOf = (text: string) =>
  [ALREADY_FETCHED, EARLIER_DOWNLOAD, DOWNLOADS_FOLDER].reduce(blankOut, text);

export function asksToDownload(text: string): boolean {
  const wanted = askedOf(text);
  return DOWNLOAD.test(wanted) && !DOWNLOAD_AS_NOUN.test(wanted);
}

/** What is to be downloaded or saved: the empty text when it has no name, and null when nothing is. */
export function thingToFetch(text: string): string | null {
  if (!asksToDownload(text) && (!SAVES_A_FILE.test(askedOf(text)) || asksForGoogleDoc(text))) return null;
  return objectAfter(blankOut(text, DOWNLOADS_FOLDER), DOWNLOAD) || objectAfter(text, SAVE);
}

const SEND = wholeWords(
  'sends?|sending|sent|reply|replies|replying|respond|forwards?|forwarding|e-?mail|message|dm',
  'posts?|posting|publish|publishes|publishing|tweets?|shares?|sharing|submits?|submitting',
);
const DETERMINER = either(
  String.raw`[\w-]+['’]s`,
  'an?|the|this|that|these|those|my|your|his|her|their|our|its|each|every|any|some',
  'last|latest|new|viral|long|short',
);
const DESCRIBING_WORD = String.raw`(?!(?:and|then|or|to|it|them|me)\b)[\w'’-]+`;
/** "read my latest email" */
const SEND_AS_NOUN = wholeWords(
  `${DETERMINER} (?:${DESCRIBING_WORD} ){0,2}` +
    either('messages?|e-?mails?|posts?|dms?|reply|replies|tweets?|share|submission'),
);
/** "check email for the code", "look for posts about cats", "the share price" */
const SEND_AS_TOPIC = wholeWords(
  either(
    'check|read|open|find|search|clean up|sort|summari[sz]e|look (?:for|at|through)|which|what|in|from|about',
  ) + ' (?:e-?mail|messages?|posts?|reply|replies|dms?)',
  'share price|post office|submit button|forward planning',
  String.raw`(?:looks?|looking|move|bring|push|put|go)(?: [\w'’-]+){0,4} forward`,
);
/** "Draft a reply, but don't send it". Not "don't forget to send it". */
const SEND_DENIED = wholeWords(
  String.raw`(?:don['’]?t|do not|never|without|no need to) (?!forget)(?:\w+ )?` +
    either('send|reply|post|publish|share|submit|forward|e-?mail|message|tweet') +
    '(?:ing)?',
);
/** "He should send someone", "so that they can share it" */
const OTHERS_SEND = wholeWords(
  String.raw`(?:he|she|they|it|we|who|somebody|someone|nobody|everyone|people) ` +
    "(?:(?:should|must|would|could|might|does|do)(?:n['’]?t)?|will|won['’]?t|can(?:['’]?t|not)?|may|has to|have to|needs? to|ought to) " +
    String.raw`(?:\w+ ){0,2}?${either('send|reply|respond|forward|e-?mail|message|post|publish|share|submit')}`,
);
/** "I already sent it" */
const PAST_SEND = wholeWords(
  '(?:been|was|were|is|are|has|have|had|he|she|they|you|i|we) (?:(?:just|already) )?' +
    '(?:sent|posted|shared|published|replied|forwarded|submitted)',
);

/** A program that a file is taken on into is nobody who receives it. */
const SEND_TO_EDITOR = wholeWords(
  `(?:send|sending)${within(60)}to (?:adobe )?` +
    either('premiere|capcut|cap cut|davinci|da vinci|resolve|after effects|express'),
);

/** Telegram shows a bot nothing of what arrived, so this is held to no proof, as "send it to me" is not. */
const SEND_TO_OWN_PHONE = wholeWords(
  String.raw`(?:sends?|sending|forward|message|share)(?: (?!to\b)[^\s.!?]+){0,8} to my (?:own )?(?:phone|mobile|telegram)`,
);

const TO_THE_USER = wholeWords(
  '(?:send|e-?mail|message|text|write|give|tell|show|report|read) ' +
    '(?:(?:it|them|these|those|that|me) )?(?:back )?(?:to )?(?:me|myself|us)',
);

function asksToSend(text: string): boolean {
  const others = [
    SEND_DENIED,
    SEND_AS_NOUN,
    SEND_AS_TOPIC,
    PAST_SEND,
    OTHERS_SEND,
    SEND_TO_EDITOR,
    SEND_TO_OWN_PHONE,
  ];
  return SEND.test(others.reduce(blankOut, text));
}

/** Not "send me the report", which the answer does. */
export function asksToSendOn(text: string): boolean {
  return asksToSend(text) && !TO_THE_USER.test(text);
}

/** The name of whoever is sent something, or the empty text. */
export function receiverIn(text: string): string {
  return recipientOf(blankOut(text, SEND_TO_EDITOR));
}

const ATTACH = wholeWords('attach(?:es|ing|ed)?|upload(?:s|ing|ed)?|encloses?');
const ATTACHED = either('attached|uploaded|enclosed');
const PLACE = either('chat|conversation|thread|messages?|email|mail|post|page|doc|document|ticket|issue');
const ALREADY_ATTACHED = [
  wholeWords(String.raw`(?:been|is|are|was|were|that'?s|which|everything|anything) (?:\w+ ){0,2}${ATTACHED}`),
  wholeWords(`${ATTACHED} (?:to|in|on|with|within) (?:it|this|that|them|the ${PLACE})`),
  wholeWords(`(?:the|this|that|these|those|my|your) ${ATTACHED}`),
];
const ATTACHABLE = wholeWords(
  'files?|images?|picture|photos?|screenshots?|pdf|doc|document|attachment|invoice|receipt|report',
  'video|audio|zip|csv|it|this|that|them',
);

function asksToAttach(text: string): boolean {
  return ATTACH.test(ALREADY_ATTACHED.reduce(blankOut, text));
}

/** What is to be attached: the empty text when it has no name, and null when nothing is. */
export function thingToAttach(text: string): string | null {
  return asksToAttach(text) && ATTACHABLE.test(text) ? objectAfter(text, ATTACH) : null;
}

const PLAY = wholeWords('plays?|playing|put on|resume');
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
  String.raw`\b(?:play|put on|resume)\s+(?:the\s+)?(${CAPITALISED}(?:\s+${CAPITALISED})*)`,
);
const MIN_TITLE_CHARS = 3;

/** What is to be played: the empty text when it has no name, and null when nothing is. */
export function thingToPlay(text: string): string | null {
  if (!PLAY.test(text) || PLAY_AS_FIGURE.test(text)) return null;
  const isPlayable = PLAYABLE.test(text) || (PLAYS_TITLE.exec(text)?.[1] ?? '').length >= MIN_TITLE_CHARS;
  return isPlayable ? objectAfter(text, PLAY) : null;
}
