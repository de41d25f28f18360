// Gets an utterance ready for the phrase forms, and tells the kinds of sentence that are never commands.
import { either, openingWords } from '../../../../shared/text/phrases.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { collapseSpaces, splitWords } from '../../../../shared/text/strings.ts';
import { anyOf } from '../../../../shared/text/word-sets.ts';
import { symbolNamed } from '../../../language/text/format/punctuation-names.ts';
import { isDestination, OPEN_VERBS, plainlyAsksToOpen } from './open.ts';

const MAX_FILLERS = 4;
/** A longer name that is not known is a clause: «افتح الباب وصل الدليفري». */
const MAX_ARABIC_NAME_WORDS = 2;
/** More than an intention and one word after it can take up. */
const INTENTION_REACH = 80;

const FILLERS = either(
  'um|uh|er|ok|okay|so|now|hey|please|just|dorvane',
  'can you|could you|would you|i want you to|i need you to',
);
const FILLER = new RegExp(String.raw`^${FILLERS}\b[\s,]*`, 'i');

const AR_OPEN_VERBS = anyOf(
  'فتاح, فتاحلي, فتحلي, فتحيلي, افتح, افتحلي, افتحي, افتحيلي, إفتح, إفتحلي, أوبن, أوبين, اوبن, اوبين, أبن',
);
/** Also to go to a place. */
const AR_GO_VERBS = anyOf('روح على, روحي على, وديني على, ادخل على, ادخلي على, خش على, اذهب إلى, انتقل إلى');
/** Also to play a song. */
const AR_PLAY_VERBS = anyOf('شغل, شغللي, شغلي, شغّل, شغّللي, شغّلي');
const AR_OPEN_VERB = new RegExp(
  String.raw`^(?:${AR_OPEN_VERBS}|(${AR_GO_VERBS})|(${AR_PLAY_VERBS}))\s+(?:(?:لي|لنا)\s+)?(.+)$`,
);
/** What is said of a definite noun without being definite itself is no part of its name: «الباب بسرعة». */
const A_CLAUSE = /^ال\S+ (?!ال)/;
/** «موقع يوتيوب», «برنامج الرسام» */
const KIND = /^(?:(موقع)|تطبيق|برنامج) /;
const HURRY = / (?:بسرعة|بسرعه|شوية|شوي)$/;
const AR_POLITE_END = new RegExp(` ${anyOf('كده, بقى, لو سمحت, من فضلك, ويب')}$`);
const OPEN_VERB = new RegExp(String.raw`^(${either(OPEN_VERBS)})[,،:]?\s+(.+)$`, 'i');

const QUESTION_MARK = /[?؟]$/;
const A_QUESTION = openingWords(
  'what|why|how|who|whom|whose|which|when|where|whether',
  'is|are|was|were|am|do|does|did|has|have|had|can|could|should|shall|would|will|may|might',
);

/** Without its apostrophe, "we'll" is the "well" of "get well soon". */
const INTENTIONS = either(
  "(?:i|we|he|she|they)['’]ll|(?:i|we) will|going to|gonna|want to|wanna|need to|have to",
  "should|would|could|might|maybe|don'?t|doesn'?t|didn'?t|won'?t|can'?t|never",
  'if you|when you|after you|before you',
);
const REPORTED_SPEECH = either('tell (?:him|her|them)|ask(?:ed)? (?:him|her|them|me)|said');
const NOT_A_COMMAND = new RegExp(String.raw`\b(?:${INTENTIONS}|${REPORTED_SPEECH})\s+(?:\w+\s*)?$`, 'i');
const NOT_A_COMMAND_END = new RegExp(String.raw`\b${INTENTIONS}\b\s*(?:\w+\s*)?$`, 'i');

const POLITE_END = /[\s,]+(?:please|thanks|thank you)$/i;

/** Without leading fillers, a closing "please" and closing punctuation. A question mark stays, because it decides. */
export function clean(utterance: string): string {
  let text = utterance.trim();
  for (let removed = 0; removed < MAX_FILLERS && FILLER.test(text); removed++)
    text = text.replace(FILLER, '');
  const said = trimEndOf(text, /[.!,;:]/).trim();
  const request = said.replace(POLITE_END, '');
  // "New line, thank you" breaks the line in front of the thanks.
  return symbolNamed(request) && !said.endsWith('please') ? said : request;
}

function arabicRequest(utterance: string): { name: string; goes: boolean; plays: boolean } | null {
  const [, goes, plays, spoken] = AR_OPEN_VERB.exec(utterance) ?? [];
  if (!spoken) return null;
  const name = collapseSpaces(spoken.replace(/[,،.!?؟]/g, ' ')).replace(AR_POLITE_END, '');
  return { name, goes: Boolean(goes), plays: Boolean(plays) };
}

/** «الملاحظات» of «افتح الملاحظات» and «روح على الملاحظات», whether there is such a thing or not. */
export function nameOpenedInArabic(utterance: string): string | undefined {
  const request = arabicRequest(clean(utterance));
  return request?.plays ? undefined : request?.name;
}

function arabicOpen(utterance: string): string | null {
  const request = arabicRequest(utterance);
  if (!request) return null;
  const { name, goes, plays } = request;
  const [kind = '', isSite] = KIND.exec(name) ?? [];
  const ownName = name.slice(kind.length);
  const inNoTime = ownName.replace(HURRY, '');
  if (isDestination(inNoTime)) return `open ${inNoTime}`;
  // Of a site that is not known, only the model can tell the address.
  if (goes || plays || isSite) return null;
  return ownName && !A_CLAUSE.test(ownName) && splitWords(ownName).length <= MAX_ARABIC_NAME_WORDS
    ? `open ${ownName}`
    : null;
}

function englishOpen(utterance: string): string | null {
  const [, verb, spoken] = OPEN_VERB.exec(utterance) ?? [];
  if (!spoken) return null;
  const name = collapseSpaces(trimEndOf(spoken.replace(/[,،]/g, ' '), /[\s.!?؟]/));
  // "Open bracket, see page 4, close bracket"
  if (symbolNamed(`${verb} ${name.split(' ', 1)[0]}`)) return null;
  // Recognisers often end "open Spotify" with a question mark. For an unknown name, believe them, and in "run, jump, dash" too.
  if (!name || ((QUESTION_MARK.test(utterance) || /[,،]/.test(spoken)) && !isDestination(name))) return null;
  return `${verb} ${name}`;
}

/** A request to open something as a verb and a name; any other utterance as it is. */
export function spokenOpen(utterance: string): string {
  return arabicOpen(utterance) ?? englishOpen(utterance) ?? utterance;
}

/** "Open Blender", in so many words. */
export function plainlyOpens(utterance: string): boolean {
  return plainlyAsksToOpen(spokenOpen(clean(utterance)));
}

export function asksSomething(text: string): boolean {
  const trimmed = text.trim();
  return QUESTION_MARK.test(trimmed.slice(-1)) || A_QUESTION.test(trimmed);
}

/** What follows "I'll", "we need to" or "tell him" is being talked about, not asked for. */
export function endsInIntention(text: string): boolean {
  return NOT_A_COMMAND.test(text.slice(-INTENTION_REACH));
}

/** The same without reported speech, for words that run on into a command with no pause. */
export function runsOnFromIntention(text: string): boolean {
  return NOT_A_COMMAND_END.test(text.slice(-INTENTION_REACH));
}
