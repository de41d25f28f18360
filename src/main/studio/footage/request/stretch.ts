// The stretch of a recording that a request keeps or cuts: "the first 10 seconds", "from 0:12 to 0:20".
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
const CLAUSE_JOINT = /(?<=[.;!?,،؛])\s+|\s+(?=(?:and|then|but) (?!\d))|\s+(?=و(?!\d)\p{L}{2})/u;

/**
 * What is to be silent, and the request without it. A stretch belongs to the verb of its clause; one without a verb, as
 * in "a dog barks from 0:04 to 0:07, mute that", to the muting.
 */
export function muteIn(text: string, durationMs: number): { mute?: readonly Stretch[]; rest: string } {
  if (HEARD_AGAIN.test(text)) return { mute: [], rest: text.replace(HEARD_AGAIN, ' ') };
  if (!MUTING.test(text)) return { rest: text };
  const clauses = text.split(CLAUSE_JOINT).map((clause) => ` ${clause} `);
  const isOther = (clause: string) =>
    !MUTING.test(clause) && [KEEPING, CUTTING].some((verb) => verb.test(arabicTimes(clause)));
  const silent = clauses.filter((clause) => !isOther(clause));
  const found = silent.flatMap((clause) => timesIn(clause, durationMs) ?? []);
  const rest = clauses
    .filter((clause) => !MUTING.test(clause) && (isOther(clause) || !timesIn(clause, durationMs)))
    .join(' ');
  return { mute: found.length > 0 ? found : [{ fromMs: 0, toMs: durationMs }], rest };
}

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

export function stretchIn({ text, durationMs }: Words): EditPlan {
  const arabic = arabicTimes(text);
  const isKept = KEEPING.test(arabic) && !CUTTING.test(arabic);
  const stretch = timesIn(text, durationMs);
  if (!stretch) return {};
  if (isKept) return { keep: stretch };
  // "From 0:12 to 0:20" alone asks to lose it; "the first 10 seconds" alone asks for nothing.
  const isBetween = FROM_TO.test(text) || ARABIC_FROM_TO.test(arabic);
  return isBetween || CUTTING.test(arabic) ? { cut: stretch } : {};
}
