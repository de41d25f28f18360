// Arabic nouns change with the number before them: "3 دقائق", but "11 دقيقة". A row is written with one form of the
// noun, and takes the right one when its number is known.
import type { ShownValues } from '../../../shared/language/said.ts';

interface Noun {
  one: string;
  /** The dual, without its ending. */
  two: string;
  few: string;
  many: string;
  /** It only ever tells how often something happened: «مرتين». */
  isAdverb?: boolean;
}

const feminine = (noun: string, few: string): Noun => ({
  one: `${noun} واحدة`,
  two: noun.replace(/ة$/, 'ت'),
  few,
  many: noun,
});

const masculine = (noun: string, few: string, many: string): Noun => ({
  one: `${noun} واحد`,
  two: noun,
  few,
  many,
});

/** By the form that the rows are written with. */
const NOUNS: Readonly<Partial<Record<string, Noun>>> = {
  دقيقة: feminine('دقيقة', 'دقائق'),
  دقائق: feminine('دقيقة', 'دقائق'),
  ساعة: feminine('ساعة', 'ساعات'),
  ثانية: feminine('ثانية', 'ثوانٍ'),
  نقطة: feminine('نقطة', 'نقاط'),
  نقاط: feminine('نقطة', 'نقاط'),
  كلمة: feminine('كلمة', 'كلمات'),
  خطوات: feminine('خطوة', 'خطوات'),
  مهمة: feminine('مهمة', 'مهام'),
  مهام: feminine('مهمة', 'مهام'),
  نتائج: feminine('نتيجة', 'نتائج'),
  صفحة: feminine('صفحة', 'صفحات'),
  جولات: feminine('جولة', 'جولات'),
  مرات: { ...feminine('مرة', 'مرات'), isAdverb: true },
  ملفات: masculine('ملف', 'ملفات', 'ملفًا'),
  يوم: masculine('يوم', 'أيام', 'يومًا'),
  أسبوع: masculine('أسبوع', 'أسابيع', 'أسبوعًا'),
  إملاء: masculine('إملاء', 'إملاءات', 'إملاءً'),
  تجميد: masculine('تجميد', 'تجميدات', 'تجميدًا'),
  حرف: masculine('حرف', 'أحرف', 'حرفًا'),
  أحرف: masculine('حرف', 'أحرف', 'حرفًا'),
};

const COUNTED = new RegExp(
  String.raw`(^|(\S+) |\u200E?\+)\{(\w+)\}(\u200F? )(${Object.keys(NOUNS).join('|')})(?![\p{L}\p{M}])`,
  'gu',
);
/** After these the dual ends in ين. */
const PREPOSITIONS = new Set(['قبل', 'من', 'على', 'إلى', 'نحو', 'في', 'بعد', 'منذ', 'كل', 'خلال', 'ولمدة']);

/** `number` is how the row writes it, with the blank after it. */
function withNumber(noun: Noun, count: number, number: string, before: string): string {
  if (count === 1) return noun.one;
  if (count === 2) return noun.two + (noun.isAdverb || PREPOSITIONS.has(before) ? 'ين' : 'ان');
  const lastTwo = count % 100;
  if (lastTwo >= 3 && lastTwo <= 10) return number + noun.few;
  // A fraction, a nought and a round hundred take the noun as it stands alone.
  const isPlain = !Number.isInteger(count) || lastTwo < 3;
  return number + (isPlain ? noun.one.split(' ', 1)[0] : noun.many);
}

/** The row, with each counted noun in the form that its number asks for. */
export function agreeWithCounts(row: string, values: ShownValues): string {
  return row.replace(
    COUNTED,
    (found, lead: string, before: string | undefined, name: string, blank: string, word: string) => {
      const noun = NOUNS[word];
      const count = Number(String(values[name] ?? '').replaceAll(',', '') || Number.NaN);
      if (!noun || Number.isNaN(count)) return found;
      const counted = withNumber(noun, count, `{${name}}${blank}`, before ?? '');
      // "+2" is a word without a number in it, so its sign goes too.
      return count === 1 || count === 2 ? lead.replace(/\u200E?\+$/, '') + counted : lead + counted;
    },
  );
}
