// The stretches of a recording that a request keeps, cuts or mutes: "the first 10 seconds", "from 0:12 to 0:20".
import { timesInDigits } from '../../../../shared/language/arabic-numbers.ts';
import { normalizeArabic } from '../../../../shared/language/arabic.ts';
import type { EditPlan, Stretch } from './edit-plan.ts';
import { says, type Words } from './phrases.ts';
import { parseTime } from './times.ts';

const AMOUNT = String.raw`\d+(?:\.\d+)?`;
const UNIT = 's|secs?|seconds?|m|mins?|minutes?';
const MOMENT = String.raw`\d{1,2}(?::\d{2}){1,2}|${AMOUNT}(?:\s*(?:${UNIT})\b)?`;
const FROM_TO = new RegExp(
  String.raw`\b(?:from (${MOMENT})\s*(?:to|until|till|-)|between (${MOMENT})\s*and)\s*(${MOMENT})`,
);
const FIRST = new RegExp(String.raw`\b(?:first|opening) (${AMOUNT}\s*(?:${UNIT}))\b`);
const LAST = new RegExp(String.raw`\b(?:last|final) (${AMOUNT}\s*(?:${UNIT}))\b`);
const KEEPING = says('keep|only|just|trim (?:it )?to', ' بس | فقط | خلي| احتفظ | سيب ');
const CUTTING = says('cut|remove|delete|drop|trim off|lose', ' شيل| احذف| امسح| قص| اقطع| ازل');

/** Matched with the folded request, whose numbers are all in digits. */
const ARABIC_UNIT = 'ثانيه|ثواني?|دقيقه|دقايق';
const ARABIC_MOMENT = String.raw`\d{1,2}(?::\d{2}){1,2}|${AMOUNT}(?: (?:${ARABIC_UNIT}))?`;
const ARABIC_FROM_TO = new RegExp(` من (${ARABIC_MOMENT}) (?:الي|لحد|لغايه|حتي|ل) ?(${ARABIC_MOMENT})`);
const ARABIC_FIRST = new RegExp(` اول (${AMOUNT} (?:${ARABIC_UNIT}))`);
const ARABIC_LAST = new RegExp(` اخر (${AMOUNT} (?:${ARABIC_UNIT}))`);

/** "خمس ثواني" and "الدقيقة 2" as a number and its unit. */
function arabicTimes(text: string): string {
  return ` ${timesInDigits(normalizeArabic(text))} `
    .replace(/(دقيق|ثاني)تين/g, '2 $1ه')
    .replace(/ ال(دقيقه|ثانيه) (\d+)(?!:)/g, ' $2 $1');
}

const SOUND = '(?:the |my |its |all |any |this )?(?:original )?(?:sound|audio|volume|voice)(?! effects?)';
const SOUND_AR = '(?:ال)?صوت';
const MUTING = says(
  [
    'mute(?! (?:the |my )?(?:music|song|track))',
    `(?:cut|remove|delete|drop|lose|take out|(?:turn|switch) off|no|without) ${SOUND}`,
    `(?:cut|take|turn|switch) ${SOUND} (?:off|out)`,
  ].join('|'),
  `اكتم|كتم|ميوت|(?:شيل|امسح|احذف|اقفل|اقطع|قص|بدون|من غير|بلاش) ${SOUND_AR}`,
);
const HEARD_AGAIN = says(
  `unmute|(?:put|bring|turn) ${SOUND} (?:back|on)|(?:put|bring|turn) (?:back|on) ${SOUND}`,
  `رجع ${SOUND_AR}`,
);
/** Not before the second time of "between 0:04 and 0:07". */
const CLAUSE_JOINT = /(?<=[,;،؛])\s+|\s+(?=(?:and|then|but) (?!\d))|\s+(?=و(?!\d)\p{L}{2})/u;
const SENTENCE_END = /(?<=[.!?؟])\s+/;

/** Null when the text names no stretch. */
function timesIn(text: string, durationMs: number): Stretch | null {
  const arabic = arabicTimes(text);
  const [from, to] = (FROM_TO.exec(text) ?? ARABIC_FROM_TO.exec(arabic) ?? []).slice(1).filter(Boolean);
  if (from && to) {
    const stretch = { fromMs: parseTime(from) ?? NaN, toMs: parseTime(to) ?? NaN };
    return stretch.toMs > stretch.fromMs ? stretch : null;
  }
  const first = (FIRST.exec(text) ?? ARABIC_FIRST.exec(arabic))?.[1];
  if (first) return { fromMs: 0, toMs: parseTime(first) ?? 0 };
  const last = durationMs > 0 ? (LAST.exec(text) ?? ARABIC_LAST.exec(arabic))?.[1] : undefined;
  return last ? { fromMs: Math.max(0, durationMs - (parseTime(last) ?? 0)), toMs: durationMs } : null;
}

type Verb = 'mute' | 'cut' | 'keep';

function verbOf(clause: string): Verb | undefined {
  if (MUTING.test(clause)) return 'mute';
  const arabic = arabicTimes(clause);
  if (CUTTING.test(arabic)) return 'cut';
  return KEEPING.test(arabic) ? 'keep' : undefined;
}

/**
 * A stretch belongs to the verb of its clause. One without a verb takes that of the clause before it, as in "cut from
 * 0:10 to 0:12 and from 0:20 to 0:25", or else of the one behind it: "a dog barks from 0:04 to 0:07, mute that".
 */
export function stretchesIn({ text, durationMs }: Words): Pick<EditPlan, Verb> {
  const found: Partial<Record<Verb, Stretch[]>> = {};
  for (const sentence of text.split(SENTENCE_END)) {
    const clauses = sentence.split(CLAUSE_JOINT).map((clause) => ` ${clause} `);
    const verbs = clauses.map(verbOf);
    for (const [at, clause] of clauses.entries()) {
      const stretch = timesIn(clause, durationMs);
      if (!stretch) continue;
      const verb = verbs.slice(0, at + 1).findLast(Boolean) ?? verbs.slice(at).find(Boolean);
      // "From 0:12 to 0:20" alone asks to lose it; "the first 10 seconds" alone asks for nothing.
      const isBetween = FROM_TO.test(clause) || ARABIC_FROM_TO.test(arabicTimes(clause));
      if (verb || isBetween) (found[verb ?? 'cut'] ??= []).push(stretch);
    }
  }
  if (HEARD_AGAIN.test(text)) return { ...found, mute: [] };
  return MUTING.test(text) ? { mute: [{ fromMs: 0, toMs: durationMs }], ...found } : found;
}

/** "Cut the sound" cuts nothing else. */
export const withoutMuting = (text: string) => text.replace(HEARD_AGAIN, ' ').replace(MUTING, ' ');
