// Whether a message to Ask is a question about the user's records, or work for the agent. Decided by rules, at once.
import { normalizeForMatch } from '../language/arabic.ts';
import { type Thought, thoughtsIn } from '../notes/spoken/thoughts.ts';
import { openingWords, wholeWords } from '../text/phrases.ts';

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

const DO = openingWords(
  'delete|remove|erase|wipe|clear|cancel|unsubscribe|close|open|launch|start|run|send|email|e-mail|post|publish',
  'reply|respond|forward|message|text|dm|download|upload|install|uninstall|move|rename|copy|organise|organize|sort',
  'tidy|clean up|book|order|buy|purchase|pay|set up|turn on|turn off|enable|disable|play|pause|stop|fill in|fill out',
  'submit|sign in|sign up|sign out|log in|log out|subscribe|archive|share|print|export|convert|merge|combine|attach',
  'save|mark|star|label|block|mute|unmute|accept|decline|invite|join',
  'create (?:a )?(?:folder|account|repo|project|event|task|ticket|issue)',
  'set (?:up )?(?:an?|my|the) (?:reminder|alarm|timer)',
  String.raw`check in|check me in|go to|navigate|search (?:for )?\S+ (?:on|in) (?:my|the)`,
);

/** "Email from Sara about the invoice", "Order of topics", "Mark's opinion" */
const IS_A_THING =
  /^(?:(?:e-?mail|message|text|dm|reply|order|share|sort|post|invite)\s+(?:from|of)\b|\w+['’]s\b)/i;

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
    `(?:${AR_LEAD})+ت(?:مسح|حذف|لغي|بعت|بعث|رسل|فتح|قفل|نشر|نقل|قبل|رفض|دفع|طبع|حجز)|`,
    `(?:(?:${AR_LEAD})*ت?|(?:${AR_LEAD})+ا)(?:`,
    'امسح|احذف|الغي|ابعت|ابعث|ارسل|افتح|اقفل|نزل|حمل|شغل|انشر|رتب|نظم|انقل|سمي|اشترك|اقبل|ارفض|ادفع|اطبع|سجل|احجز',
    `|${AR_MAKE} (?:pdf|بي دي اف|ملف|فايل|مستند|مجلد|فولدر|بوست|ايميل|ميل)`,
    '|حول(?:ها|ه)? (?:ل|الي) ?(?:pdf|بي دي اف|ملف)',
    '))',
  ].join(''),
);

/** "Remind me of the budget" only asks, without a time and without anything to do. */
const ONLY_ASKS = /^(?:remind me (?!to\b)|(?:فكر|ذكر|نبه)ي?ني ب)/;

function wantsReminder(message: string): boolean {
  const thoughts = thoughtsIn(message);
  const isRequest = ({ asked, times }: Thought) =>
    asked && (times.length > 0 || !ONLY_ASKS.test(normalizeForMatch(withoutLead(message))));
  return thoughts.length > 0 && thoughts.every(isRequest);
}

function withoutLead(message: string): string {
  return message.replace(FILLERS, '').replace(ASKED_FOR, '').replace(PLEASE, '').trim();
}

export function askRoute(written: string): 'ask' | 'agent' {
  const message = written.trim().replace(OPENING_MARKS, '');
  if (!message) return 'ask';
  if (wantsReminder(message)) return 'agent';
  const request = withoutLead(message);
  const isPolite = request.length < message.length && POLITE_QUESTION.test(message);
  const acts = DO.test(request) && !IS_A_THING.test(request);
  const makes = MAKE.test(request);
  if (!isPolite && (QUESTION.test(message) || (message.endsWith('?') && !acts && !makes))) return 'ask';
  if (acts || (makes && THING.test(request)) || AR_DO.test(normalizeForMatch(message))) return 'agent';
  return 'ask';
}
