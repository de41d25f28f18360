// What the person says to a question or to a working agent: yes, no, stop, or a remark. Words are judged clause by
// clause. Every clause must agree for a yes, while one that says "stop" is enough.
import { normalizeForMatch } from '../../language/arabic.ts';
import { phraseSequence } from '../../text/phrase-forms.ts';
import { refusesWithReason } from './arabic-no.ts';
import { type Act, ASKS_ABOUT, ASKS_TO_CANCEL, FRIENDLY_AR, type Phrase, PHRASES } from './answer-phrases.ts';

/** "Wait" answers nothing: the question stays. */
export type SpokenAnswer = 'yes' | 'no' | 'stop' | 'wait';
export type InterjectionKind = 'thanks' | 'stop' | 'keep-going' | 'steer';

const NOTES: Record<InterjectionKind, string> = {
  thanks:
    'That is encouragement, not an instruction, and it does not mean the task is finished. Carry on with the task exactly where you were.',
  'keep-going': 'Keep going with the task as you were. Do not stop to ask; finish the job.',
  stop: 'They want you to stop. Take no further step of this; unless the same words ask for something else instead, finish now with "done", saying plainly what was and was not done.',
  steer:
    'Judge what it is, in whatever language they speak. A correction of the task or an addition to it: adjust what you are doing. Something of its own beside the task, such as a question or another errand: do that too, then finish the task, and drop neither. An order to stop or to wait: take no further step, and finish with "done", saying what was and was not done. Words to somebody else in the room: carry on as you were. If it cancels something you have already done, say so plainly rather than pretending it did not happen.',
};

const THUMBS_UP = /(?:👍|👌|✅)\p{Emoji_Modifier}?/gu;
const THUMBS_DOWN = /(?:👎|❌)\p{Emoji_Modifier}?/gu;
const APOSTROPHES = /['’]/g;
/** "Noooo", "أيوووه". */
const DRAWN_OUT = /(\p{L})\1{2,}/gu;
/** "Stop stop you're deleting it": what is said twice stands on its own, but not in «لا لا ترسلها». */
const SAID_TWICE = /(?<!\S)(\p{L}+) \1(?!\S)(?! ت)/giu;
const CLAUSE = /[^.!?؟،,;؛:…\n–—]+[?؟]?/gu;

/** «لا توقف، كفي» and «كفي كفي ما توقف»: "don't stop, go on". Alone, «كفي» is "enough". */
const PAUSE_IN_GO_ON = /(?<=لا توقف[يو]?)[،,](?= (?:كف|كمل))|(?<!\S)(?:كفي[،,]? )+(?=(?:لا|ما) توقف)/g;

/** «ماشي، كفي» is "all right, go on", where «كفى» is "enough". */
const GO_ON_AFTER_YES =
  /(?<=(?<!\S)(?:ماشي|[أا]وكي|[أا]وك|تمام|طيب|[إا]ي|[إا]يه|يلا|حلو|منيح|زين)[،,]? )كفي(?!\S)/g;

/** «كفي كفي، ما في مشكلة» */
const GO_ON_BEFORE_FINE = /(?<!\S)كفي(?: كفي)?(?=[،,]? (?:ما في مشكل|عادي|ولا يهمك|متل|مثل|زي))/g;

/** «اقف لحد ما أرجع», «استنى لما أخلص المكالمة», but not «استنى لما تخلص» */
const UNTIL_I =
  /^((?:استن[يا]|انتظري?|اصبري?|ا?و?قفي?|توقفي?)) (?:لحد ما|لغايه ما|لين|لما|حتي|تا) (?!ت)\S+(?: \S+){0,3}$/;
/** «ما عاد بدي الفيلم», «لا عاد تنزله» */
const NO_LONGER_WANTS =
  /^(?:خلاص |خلص )?(?:(?:ما عاد|ما عدت|معدتش|مبقتش|بطلت) (?:بدي|ابي|ابغي|عايزه?|عاوزه?|اريد|محتاجه?) ال\S+|لا عاد ت\S+)$/;

/** «وقف يا ابني هتبوظ الدنيا», «وقف ده مش الملف الصح», but not «وقف الأغنية» or «وقف عند البقالة». */
const OPENS_WITH_STOP =
  /^(?:و?قفي?|اوقفي?|توقفي?|ستوب) (?!(?:يا \S+ )?(?:ال(?!عمل|شغل|مهم|لي)|عند (?!(?:ال)?حد|ه)))/;
/**
 * «وقف يا أسطى هنا على جنب» is said to a driver. Whatever might still be meant for the work stops it: «وقف يا صاحبي غلط».
 */
const STOPS_SOMEBODY = new RegExp(
  `علي جنب|(?:^| )(?:العربيه|السياره)(?: |$)|(?=.* (?:هنا|عندك)(?: |$)).* يا (?!(?:${FRIENDLY_AR}|دور\\S+)(?: |$))`,
);

/** «خلصني وابعتها»: the second order stands on its own. */
const AND_DO_IT =
  /(?<=\S) و(?=(?:[اأإ](?:بعت|بعث|رسل|نشر|عمل|مسح|حذف|دفع|شتر|حجز|حفظ|لغ)|نفذ|سوي|كنسل)[هيلنا]*(?![\p{L}]))/gu;

/** «لا مش الملف ده وقف», but not "the film stopped" */
const CLOSES_WITH_STOP = /^(?:لا|لاء|مش|مو) .* (?:وقفي?|توقفي?|ستوب)$/;

/** Said to agree, and meant as a no. */
const MOCKS = /\byeah,? right\b|\bas if\b/i;

const phrasesIn = phraseSequence(PHRASES);

/** What one says to agree. Asked back, it is no answer. */
const AGREES: readonly Phrase[] = ['yes', 'do', 'fine', 'go on'];

interface Reading {
  /** What was said, in its order. */
  said: Phrase[];
  /** There were other words too. */
  more: boolean;
}

function read(text: string, asked = ''): Reading {
  const plain = text
    .replace(PAUSE_IN_GO_ON, '')
    .replace(GO_ON_AFTER_YES, 'كمل')
    .replace(GO_ON_BEFORE_FINE, 'كمل')
    .replace(AND_DO_IT, '. ')
    .replace(THUMBS_UP, ' yes. ')
    .replace(THUMBS_DOWN, ' no. ')
    .replace(APOSTROPHES, '')
    .replace(SAID_TWICE, '$&.');
  const clauses = (plain.match(CLAUSE) ?? []).map((clause) => {
    const words = normalizeForMatch(clause).replace(DRAWN_OUT, '$1').replace(UNTIL_I, '$1');
    const said =
      phrasesIn(words) ??
      (NO_LONGER_WANTS.test(words) ? ['drop' as const] : null) ??
      ((OPENS_WITH_STOP.test(words) && !STOPS_SOMEBODY.test(words)) || CLOSES_WITH_STOP.test(words)
        ? ['stop' as const]
        : null);
    return said && /[?؟]$/.test(clause) && said.some((phrase) => AGREES.includes(phrase)) ? null : said;
  });
  const said = clauses.flatMap((clause) => clause ?? []).filter((phrase) => phrase !== 'filler');
  return { said: settle(said, ASKS_TO_CANCEL.test(asked)), more: clauses.includes(null) };
}

/** «خلاص» says something only where nothing follows it, and "cancel it" agrees to a question that asks to cancel. */
function settle(said: Phrase[], asksToCancel: boolean): Phrase[] {
  const cancelled = (phrase: Phrase): Phrase => {
    if (!asksToCancel) return 'drop';
    return phrase === 'cancel it' || said.includes('yes') ? 'do' : phrase;
  };
  return said
    .filter((phrase, at) => phrase !== 'settled' || at === said.length - 1)
    .map((phrase) => {
      if (phrase === 'settled') return 'drop';
      return phrase === 'cancel it' || phrase === 'cancel' ? cancelled(phrase) : phrase;
    });
}

const isAct = (phrase: Phrase): phrase is Act => phrase in ASKS_ABOUT;

/** The last word on whether to go on. "Never mind, carry on" does not stop. */
function lastWord({ said }: Reading): Phrase | undefined {
  return said.findLast((phrase) => ['stop', 'drop', 'wait', 'go on'].includes(phrase));
}

const REFUSES: readonly Phrase[] = ['no', 'later', 'unwanted', 'drop'];

/** "No, no, that's perfect, send it" refuses nothing. */
function withoutReassurance(said: Phrase[]): Phrase[] {
  const at = said.findIndex((phrase) => phrase !== 'no');
  return at > 0 && said[at] === 'fine' && at + 1 < said.length ? said.slice(at) : said;
}

/** «لا انا لسه ما خلصت»: the speaker's own reason, and nothing to be changed: "no, I meant Tuesday". */
const NO_WITH_REASON =
  /^(?:no|nope|nah|لا|لاء|كلا) (?:طبعا )?(?:i|im|ive|we|انا|احنا|انت) (?!.*(?:\b(?:mean\w*|want\w*|said|need\w*|asked|wanna)\b|عايز|عاوز|ابي|ابغي|بدي|قصد|قلت|طلبت|محتاج))\S+(?: \S+){0,5}$/;

/** Null for words that answer nothing, or say more than an answer. `asked` is the question. */
export function spokenAnswer(text: string, asked = ''): SpokenAnswer | null {
  const reading = read(text, asked);
  const last = lastWord(reading);
  if (last === 'stop' || (last === 'drop' && reading.more)) return 'stop';
  const words = normalizeForMatch(text.replace(APOSTROPHES, ''));
  if (!/[?؟]/.test(text) && (NO_WITH_REASON.test(words) || refusesWithReason(words))) return 'no';
  if (reading.more || MOCKS.test(text)) return null;
  if (last === 'wait') return 'wait';
  const idle: Phrase[] = ASKS_ABOUT.delete.test(asked) ? ['thanks', 'unwanted'] : ['thanks'];
  const said = withoutReassurance(reading.said.filter((phrase) => !idle.includes(phrase)));
  const agrees = (phrase: Phrase) =>
    AGREES.includes(phrase) || (isAct(phrase) && ASKS_ABOUT[phrase].test(asked));
  if (said.length > 0 && said.every(agrees)) return 'yes';
  const end = said.at(-1);
  return end && REFUSES.includes(end) ? 'no' : null;
}

/** The same for a question that has nothing to stop: true, false, or null for words that are neither. */
export function yesOrNo(text: string, asked?: string): boolean | null {
  const answer = spokenAnswer(text, asked);
  return answer === null || answer === 'wait' ? null : answer === 'yes';
}

/** "Maybe later", and no more: it leaves a question open that can stay so. */
export function putsOff(text: string): boolean {
  const { said, more } = read(text);
  return !more && said.length > 0 && said.every((phrase) => phrase === 'later');
}

/** "Stop", "never mind" or "wait", and no more: words about what is being done, which ask for nothing of their own. */
export function onlySteers(text: string): boolean {
  const { said, more } = read(text);
  const halts = (phrase: Phrase) => phrase === 'stop' || phrase === 'drop' || phrase === 'wait';
  return !more && said.some(halts) && said.every((phrase) => halts(phrase) || phrase === 'no');
}

/** What the words mean to an agent at work. */
export function interjectionKind(text: string): InterjectionKind {
  const reading = read(text);
  const { said, more } = reading;
  const last = lastWord(reading);
  if (last === 'stop' || last === 'drop') return 'stop';
  if (more || said.length === 0) return 'steer';
  // «خلاص ما عاد أبيها»
  if (said.includes('unwanted') && said.every((phrase) => REFUSES.includes(phrase))) return 'stop';
  if (last) return last === 'wait' ? 'stop' : 'keep-going';
  if (!said.every((phrase) => ['yes', 'fine', 'thanks'].includes(phrase))) return 'steer';
  return said.every((phrase) => phrase === 'yes') ? 'keep-going' : 'thanks';
}

/** "Stop sending those" may end the task or correct it. */
const STOPS_DOING = /(?:^|[.,!?;] )(?:(?:no|oh|please|just),? )*stop \w+ing\b/i;

/** "Stop", and also "wait, use the other file": what is being done must not go on meanwhile. */
export function interrupts(text: string): boolean {
  if (STOPS_DOING.test(text.trim())) return true;
  const last = lastWord(read(text));
  return last !== undefined && last !== 'go on';
}

/** The user turn that hands a remark to the model. */
export function interjectionNote(text: string): string {
  return `THE USER JUST SAID, while you were working: "${text.trim()}"\n\n${NOTES[interjectionKind(text)]}`;
}
