// The stretch of a recording that a request keeps or cuts: "the first 10 seconds", "from 0:12 to 0:20".
import { timesInDigits } from '../../../../shared/language/arabic-numbers.ts';
import { normalizeArabic } from '../../../../shared/language/arabic.ts';
import type { EditPlan, Stretch } from './edit-plan.ts';
import { says, type Words } from './phrases.ts';
import { parseTime } from './times.ts';

const AMOUNT = String.raw`\d+(?:\.\d+)?`;
const UNIT = 's|secs?|seconds?|m|mins?|minutes?';
const MOMENT = String.raw`\d{1,2}(?::\d{2}){1,2}|${AMOUNT}(?:\s*(?:${UNIT})\b)?`;
const FROM_TO = new RegExp(String.raw`\bfrom (${MOMENT})\s*(?:to|until|till|-)\s*(${MOMENT})`);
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

export function stretchIn({ text, durationMs }: Words): EditPlan {
  const arabic = arabicTimes(text);
  const isKept = KEEPING.test(arabic) && !CUTTING.test(arabic);
  const [, from, to] = FROM_TO.exec(text) ?? ARABIC_FROM_TO.exec(arabic) ?? [];
  if (from && to) {
    const stretch = { fromMs: parseTime(from) ?? NaN, toMs: parseTime(to) ?? NaN };
    if (!(stretch.toMs > stretch.fromMs)) return {};
    return isKept ? { keep: stretch } : { cut: stretch };
  }
  const either = (stretch: Stretch): EditPlan => {
    if (isKept) return { keep: stretch };
    return CUTTING.test(arabic) ? { cut: stretch } : {};
  };
  const first = (FIRST.exec(text) ?? ARABIC_FIRST.exec(arabic))?.[1];
  if (first) return either({ fromMs: 0, toMs: parseTime(first) ?? 0 });
  const last = durationMs > 0 ? (LAST.exec(text) ?? ARABIC_LAST.exec(arabic))?.[1] : undefined;
  if (last) return either({ fromMs: Math.max(0, durationMs - (parseTime(last) ?? 0)), toMs: durationMs });
  return {};
}
