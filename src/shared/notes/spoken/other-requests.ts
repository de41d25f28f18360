// Requests that only look as if they asked for something new to come.
import { hasArabic } from '../../language/arabic.ts';
import { isGone } from '../../times/grammar/calendar.ts';
import { inOrder, shaped } from '../../times/grammar/rule.ts';
import { ALARM, anyOfWords, LEADS, PURPOSE, REMINDER, TIMER } from './request-words.ts';
import type { Request } from './requests.ts';
import { type Sentence, sentenceOf } from './sentence.ts';

const thing = anyOfWords(...REMINDER, ...ALARM, ...TIMER);

const begins = anyOfWords(...LEADS, ...PURPOSE, 'called,named');

/** "Schedule a reminder email to Tom", "I need an alarm clock". Arabic needs nothing before what is to be done. */
function namesAnother({ words, times }: Sentence, cueEnd: number): boolean {
  const next = words[cueEnd];
  return (
    next?.marks === '' &&
    thing(words, cueEnd - 1) !== null &&
    !hasArabic(next.text) &&
    begins(words, cueEnd) === null &&
    !times.some(({ from }) => from === cueEnd)
  );
}

/** What is to be done follows "to" as a verb. */
const toThing = inOrder(anyOfWords('to'), anyOfWords('the,a,an,my,your,our,his,her,their,this,that'));

/** "Add an alarm to the shopping list" */
function isForList({ words }: Sentence, cueEnd: number, rest: string): boolean {
  return thing(words, cueEnd - 1) !== null && toThing(sentenceOf(rest).words, 0) !== null;
}

const moved = anyOfWords('later,earlier,back,forward,sooner', 'متاخر,بدري');
const existing = anyOfWords('my,the', 'المنبه');

/** "Make my alarm half an hour later" is about the one that is set already. */
function movesAlarm({ words }: Sentence, { kind, cueEnd, next }: Request): boolean {
  const isSet = existing(words, cueEnd - 1) !== null || existing(words, cueEnd - 2) !== null;
  return kind === 'alarm' && isSet && words.some((_, at) => at >= cueEnd && at < next && moved(words, at));
}

const firstPerson = shaped(/^[ان]\p{L}{2,}$/u, () => true);

/** «ذكّرني حديثك أمس بما جرى»: Arabic tells of the past in the form of the request, and what reminded stands first. */
function tellsPast({ words, times }: Sentence, { cue, cueEnd, next }: Request): boolean {
  return (
    hasArabic(words[cue]?.text ?? '') &&
    !firstPerson(words, cueEnd) &&
    times.some(({ from, said }) => from > cueEnd && from < next && isGone(said.day))
  );
}

/** Whether the words only look like a request for something new to come. `rest` is what it says beside its time. */
export function asksForOther(sentence: Sentence, request: Request, rest: string): boolean {
  const { cueEnd } = request;
  return (
    namesAnother(sentence, cueEnd) ||
    isForList(sentence, cueEnd, rest) ||
    movesAlarm(sentence, request) ||
    tellsPast(sentence, request)
  );
}
