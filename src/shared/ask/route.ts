// Whether a message to Ask is a question about the user's records, or work for the agent. Decided by rules, at once.
import { normalizeForMatch } from '../language/arabic.ts';
import type { Thought } from '../notes/spoken/thought.ts';
import { thoughtsIn } from '../notes/spoken/thoughts.ts';
import { openingWords, wholeWords } from '../text/phrases.ts';
import { lowerFirst } from '../text/strings.ts';

const OPENING_MARKS = /^[\s"'“«]+/;

/** What politeness puts in front of a request. */
const FILLERS = /^(?:(?:hey|hi|ok|okay|so|now|and|also|then|please|pls|kindly)[,!.\s]+)*/i;
const ASKED_FOR = openingWords(
  '(?:can|could|would|will) you(?: please)?',
  "I (?:want|need|would like)(?: you)? to|I'd like(?: you)? to",
  "go ahead and|let's|lets|I want|I need",
);
const PLEASE = /^[\s,]*please\b[\s,]*/i;
const POLITE_QUESTION = openingWords('(?:can|could|would|will) you');

const QUESTION = openingWords(
  'what|who|whom|whose|why|how|which|when|where|is|are|was|were|does|did|do I|do we|do they|have I|have we|has|should',
  'tell me|explain|summarise|summarize|show me what|remind me what|list what|list who|list the people',
  'list the meetings|list the notes',
);

/** "Walk me through what we decided", "play me the part where she laughs", "reminders for this week" */
const RETELL = openingWords(
  'reminders|alarms',
  '(?:run|walk|take|talk) (?:me|us) through',
  'play (?:me )?(?:back )?(?:the|that) (?:part|bit|moment)',
);

const DO = openingWords(
  'delete|remove|erase|wipe|clear|cancel|unsubscribe|launch|send|e-mail|publish',
  'respond|forward|install|uninstall|move|rename|organise|organize',
  'tidy|clean up|buy|pay|set up|turn on|turn off|enable|disable|play|pause|stop|fill in|fill out',
  'submit|sign in|sign up|sign out|log in|log out|subscribe|archive|convert|merge|combine|attach',
  'save|mute|unmute|accept|decline|join|put(?! together)',
  'create (?:a )?(?:folder|account|repo|project|event|task|ticket|issue)',
  String.raw`check in|check me in|go to|navigate|search (?:for )?\S+ (?:on|in) (?:my|the)`,
);
/** These are nouns, adjectives and names too. */
const DO_OR_THING =
  'email|message|text|dm|reply|order|share|sort|post|invite|open|close|start|run|book|print|mark|copy|call|set|schedule|add(?! up)|download|upload|export|purchase|label|star|block';
const DO_AS_WELL = openingWords(DO_OR_THING);

/** What a verb is followed by, and a noun is not. Names have a capital. */
const OBJECT = String.raw`(?:(?:the|an?|my|our|your|this|that|these|those|it|them|him|her|me|us|all|every\w*|some\w*|any\w*|mum|mom|dad)\b|\d|(?!I\b)\p{Lu})`;
const HAS_OBJECT = new RegExp(String.raw`^[\p{L}-]+ ${OBJECT}`, 'u');
/** "Email address of the plumber", "open questions from Monday", "order I placed", "schedule for Friday", "Mark's opinion" */
const IS_A_THING = new RegExp(
  String.raw`^(?:${DO_OR_THING})(?:['’]s\b| for\b| (?!${OBJECT})(?:[\p{L}-]+ ){0,2}?` +
    String.raw`(?:(?:of|from|with|about|in|on|we|he|she|they|you|that|said|says|was|is)\b|I\b|for (?:the|my|our)\b))`,
  'u',
);

/** "Email lina about the invoice", in small letters, but not "email messages about it" and "text message about it" */
const TELLS_SOMEBODY = new RegExp(
  String.raw`^(?:email|text|message|reply) (?:to )?(?!(?:${DO_OR_THING})\b|\p{L}*[^aisu]s\b)\p{L}+ (?:about|that)\b`,
  'u',
);

const MAKE = openingWords(
  'make|create|generate|build|write|draft|prepare|produce|put together|turn|compile|design',
);
const THING = wholeWords(
  'pdfs?|doc|docx|word doc|word file|google doc|google sheet|google slides?|document|files?|folder|spreadsheet|sheet',
  'excel|csv|presentation|deck|slides|powerpoint|image|picture|poster|banner|logo|video|website|landing page|web page',
  'webpage|post|tweet|email|e-mail|message|invoice|calendar event|playlist|repo|zip',
);

const AR_LEAD = '(?:لو سمحت|من فضلك|ممكن|عايزك|عاوزك|اريدك|عايزه?|عاوزه?|بدي|ابغي|ابي|اريد|اود|ان) ';
const AR_MAKE = '(?:اعمللي|اعملي|اعمل|انشيء?|انشيي|جهز|حضر)(?: لي)?';

/** Matched with the message as it is folded for matching, where each verb may carry a suffix. */
const AR_DO = new RegExp(
  [
    // "Work", "rank" and "record" are written like verbs: "شغل احمد وصل لفين" asks.
    String.raw`^(?!.* ل?(?:ايه|فين|ليه|مين|امتي|كام)$)و?(?:`,
    // "That you open": the verb's own first letter gives way.
    `(?:${AR_LEAD})+ت(?:مسح|حذف|لغي|شترك|بعت|بعث|رسل|فتح|قفل|نشر|نقل|قبل|رفض|دفع|طبع|حجز)|`,
    `(?:(?:${AR_LEAD})*ت?|(?:${AR_LEAD})+ا)(?:`,
    // Followed by "ت" they tell of something past.
    '(?:امسح|احذف|الغي|ابعت|ابعث|ارسل|افتح|اقفل|نزل|حمل|شغل|انشر|رتب|نظم|انقل|سمي|اشترك|اقبل|ارفض|ادفع|اطبع|سجل|احجز|ضيف|اضف|حط|اتصل)(?!ت)|كلم(?:لي)? ',
    `|${AR_MAKE} (?:pdf|بي دي اف|ملف|فايل|مستند|مجلد|فولدر|بوست|ايميل|ميل)`,
    '|حول(?:ها|ه)? (?:ل|الي) ?(?:pdf|بي دي اف|ملف)',
    '))',
  ].join(''),
);

/**
 * "Remind me of the budget" only asks, without a time and without anything to do, which in Arabic begins with «أ», or with
 * «لما» and the like.
 */
const ONLY_ASKS = /^(?:remind me (?!to\b)|(?:فكر|ذكر)ي?ني (?![ال])|نبهني ب)/;

function wantsReminder(message: string): boolean {
  const thoughts = thoughtsIn(message);
  const isRequest = ({ asked, times }: Thought) =>
    asked && (times.length > 0 || !ONLY_ASKS.test(normalizeForMatch(withoutLead(message))));
  return thoughts.length > 0 && thoughts.every(isRequest);
}

function withoutLead(message: string): string {
  return message.replace(FILLERS, '').replace(ASKED_FOR, '').replace(PLEASE, '').trim();
}

/** "Can you log in?" asks for it, and "start date of the lease?" does not. */
function asksToAct(request: string, isPolite: boolean): boolean {
  const opening = lowerFirst(request);
  if (!isPolite && request.endsWith('?') && !HAS_OBJECT.test(opening)) return false;
  const isThing = IS_A_THING.test(opening) && !TELLS_SOMEBODY.test(opening);
  return DO.test(opening) || (DO_AS_WELL.test(opening) && !isThing);
}

/**
 * "agent" only for what plainly asks for work. The model that answers questions hands on what turns out to be none. A
 * teacher is told "start again" and "test me", so in Study nearly all is left to it.
 */
export function askRoute(written: string, study = false): 'ask' | 'agent' {
  const message = written.trim().replace(OPENING_MARKS, '');
  if (!message) return 'ask';
  const request = withoutLead(message);
  if (RETELL.test(request)) return 'ask';
  if (wantsReminder(message)) return 'agent';
  if (study) return 'ask';
  const isPolite = request.length < message.length && POLITE_QUESTION.test(message);
  const acts = asksToAct(request, isPolite);
  const makes = MAKE.test(request);
  if (!isPolite && (QUESTION.test(message) || (message.endsWith('?') && !acts && !makes))) return 'ask';
  if (acts || (makes && THING.test(request)) || AR_DO.test(normalizeForMatch(message))) return 'agent';
  return 'ask';
}
