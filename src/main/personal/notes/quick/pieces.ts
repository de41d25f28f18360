// Where one thing that was said ends and the next begins: breaks, sentences and requests.
import { anySpelling } from '../../../../shared/language/arabic.ts';
import { splitWords } from '../../../../shared/text/strings.ts';

const BREAKS = [
  /[\s,;.]*\b(?:new note|another note|next note|one more thing|also note)\b[\s,:.-]*/gi,
  /[\s,;.،]*(?<!\p{L})(?:ملاحظة تانية|ملاحظه تانيه|حاجة تانية|حاجه تانيه|وكمان ملاحظة)(?!\p{L})[\s,:.،-]*/gu,
];

const REQUEST_STARTS = [
  [
    '(?:please )?remind me|wake me|set (?:an?|my|the) alarm',
    "don['’]?t let me forget|don['’]?t forget to|remember to|(?:ping|nudge) me",
  ].join('|'),
  anySpelling('فكرني|فكريني|ذكرني|ذكريني|نبهني|صحيني|اصحيني'),
];
/** Each with the separators and joiners before it, which belong to neither side. */
const REQUESTS = [
  new RegExp(
    String.raw`(?:^|[\s,;]+)(?:(?:and|also|then|plus|oh)\b[\s,;]*)*(?=\b(?:${REQUEST_STARTS[0]})\b)`,
    'gi',
  ),
  new RegExp(String.raw`(?:^|[\s،,]+)(?:و\s*)?(?:كمان\s+)?(?=(?:${REQUEST_STARTS[1]})(?:\s|$))`, 'gu'),
];

const JOINERS = [/^(?:and also|and|also|then|plus|so|oh)\b[\s,:-]*/i, /^(?:و\s*)?كمان\s+/, /^[\s,;:،.-]+/];

const ABBREVIATION = /(?:^|[\s(])(?:dr|mr|mrs|ms|st|vs|etc|e\.g|i\.e|no)\.$/i;

/** The parts between "new note", "another note" and the like. */
export function splitAtBreaks(text: string): string[] {
  let parts = [text];
  for (const pattern of BREAKS) parts = parts.flatMap((part) => part.split(pattern));
  return parts.map((part) => part.trim()).filter(Boolean);
}

export function sentencesOf(text: string): string[] {
  return text.split(/[\r\n]+/).flatMap((line) => {
    const sentences: string[] = [];
    for (const piece of line.split(/(?<=[.!?؟])\s+/)) {
      const before = sentences.at(-1);
      if (before !== undefined && ABBREVIATION.test(before)) sentences.splice(-1, 1, `${before} ${piece}`);
      else sentences.push(piece);
    }
    return sentences.map((sentence) => sentence.trim()).filter(Boolean);
  });
}

function withoutJoiners(text: string): string {
  let rest = text;
  for (let before = ''; before !== rest;) {
    before = rest;
    for (const joiner of JOINERS) rest = rest.replace(joiner, '');
  }
  return rest.trim();
}

/** A sentence cut before each request in it. */
export function requestsOf(sentence: string): string[] {
  let parts = [sentence];
  for (const pattern of REQUESTS) parts = parts.flatMap((part) => part.split(pattern));
  return parts.map(withoutJoiners).filter(Boolean);
}

const TIME_OPENERS = [
  /^(?:at|by|on|in|around|tomorrow|tonight|today|this|next)\b/i,
  new RegExp(`^(?:${anySpelling('الساعة|بكرة|بكرا|غدا|باكر|يوم|بعد|النهارده|اليوم|الليلة')})(?=[\\s.،!؟]|$)`),
];
const MAX_TIME_WORDS = 5;

/** Short enough, and begun like a time: "tomorrow at 9". Whether it is one is left to the caller. */
export function opensLikeTime(text: string): boolean {
  return splitWords(text).length <= MAX_TIME_WORDS && TIME_OPENERS.some((opener) => opener.test(text));
}
