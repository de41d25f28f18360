// A moment of a recording, as a request names it: "0:07", "the end", "I start talking", «ما أبدأ أتكلم».
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import type { TranscriptWord } from '../../../../shared/video/footage/edl.ts';
import { phraseAt } from '../words/phrase-at.ts';
import { parseTime } from './times.ts';

/** What must be known of a recording to say which stretch is meant. */
export interface Recording {
  durationMs: number;
  words: readonly Pick<TranscriptWord, 'w' | 's' | 'e'>[];
}

/** What stays before the first word and after the last one. */
const [BEFORE_MS, AFTER_MS] = [200, 350];

const TIME =
  /^(\d{1,2}(?::\d{2}){1,2}(?:\.\d+)?|\d+(?:\.\d+)? ?(?:s|secs?|seconds?|m|mins?|minutes?|ثانيه|ثواني?|دقيقه|دقايق))$/;
const FIRST_MOMENT = /^(?:the )?(?:very )?(?:start|beginning)(?: of (?:the|my) \w+)?$|^(?:ال)?(?:بدايه|اول)$/;
const LAST_MOMENT = /^(?:the )?(?:very )?end(?: of (?:the|my) \w+)?$|^(?:ال)?(?:نهايه|اخر)$/;

// The words of which "when I actually start talking" is made. One that is none of them tells of something else, such as
// "until I start talking about prices".
const STARTING = wordSet('start starts starting begin begins first ابدا يبدا تبدا نبدا بدات اول');
const STOPPING = wordSet(
  'stop stops stopped finish finishes finished done last over اخلص يخلص تخلص نخلص خلصت اسكت يسكت تسكت انتهي انتهيت اخر',
);
const TALKING = wordSet(
  'talk talks talking speak speaks speaking word words اتكلم يتكلم تتكلم نتكلم اتحدث يتحدث تتحدث كلام الكلام كلامي كلامه كلامها بالكلام كلمه',
);
const ABOUT_ANYBODY = wordSet(`
  i we you he she they someone somebody anyone anybody my our his her their the a when where moment point actually
  really finally to with am is are has have i'm he's she's we're they're i've im
  ما ان انا هو هي احنا لما في من عن`);

function edgeOfTalk(words: readonly string[]): 'first' | 'last' | undefined {
  const kinds = [STARTING, STOPPING, TALKING].map((kind) => words.filter((word) => kind.has(word)).length);
  const [starts = 0, stops = 0, talks = 0] = kinds;
  const others = words.filter((word) => !ABOUT_ANYBODY.has(word)).length - starts - stops - talks;
  // "Until Mona talks" names her; "until the music starts" is about no talk.
  if (starts + stops + talks === 0 || others > (talks > 0 ? 1 : 0)) return undefined;
  return stops > 0 ? 'last' : 'first';
}

/** `named` has folded letters. `side` is that of a quoted phrase which is meant. */
export function momentIn(
  named: string,
  side: 'start' | 'end',
  { durationMs, words }: Recording,
): number | undefined {
  const text = named.trim().replace(/[.,،;!?؟]+$/, '');
  if (FIRST_MOMENT.test(text)) return 0;
  if (LAST_MOMENT.test(text)) return durationMs > 0 ? durationMs : undefined;
  if (TIME.test(text)) return parseTime(text) ?? undefined;
  const [, quote] = /^(?:[^"]{0,30} )?"([^"]+)"$/.exec(text) ?? [];
  if (quote !== undefined) {
    const said = phraseAt(quote, words);
    return side === 'start' ? said?.[0]?.s : said?.at(-1)?.e;
  }
  const edge = words.length > 0 ? edgeOfTalk(splitWords(text.replaceAll('’', "'"))) : undefined;
  if (edge === 'first') return Math.max(0, (words[0]?.s ?? 0) - BEFORE_MS);
  return edge && Math.min(durationMs, (words.at(-1)?.e ?? durationMs) + AFTER_MS);
}
