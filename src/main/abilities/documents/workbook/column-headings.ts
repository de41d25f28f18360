// What a column's heading says of the values under it.
import { either } from '../../../../shared/text/phrases.ts';

/** What has a number as its name: nobody adds such numbers up, and "3.10" is not 3.1. */
const NAMED = [
  'version|release|build|model|serial|batch|article|item|part|sku|isbn|code|id|ref|reference|pin|ratio|scale',
  'room|seat|gate|platform|flight|unit|floor|invoice|order|ticket|passport|plate|account|iban',
  'number|no|nr|#|phone|telephone|tel|mobile|cell|fax|zip|postcode|chapter|section|clause|paragraph|page|verse',
  'raum|zimmer|artikel|kennzeichen|kapitel|abschnitt|seite|modell|konto|telefon|handy|flug|gleis|plz|postleitzahl',
].join('|');
/** In Arabic the word for what it is comes first. */
const NAMED_IN_ARABIC =
  'رقم|كود|رمز|[إا]صدار|نسخة|موديل|غرفة|قاعة|مقعد|رحلة|بوابة|هاتف|جوال|موبايل|تليفون|فاكس|مادة|بند|فصل|صفحة|آية|حساب|فاتورة';

const YEAR = String.raw`(?:\S+ )?years?|\S*jahr(?:gang)?|(?:ال)?(?:سنة|عام)(?:\s.*)?|année|año|anno`;

/** In English and German the last word says what it is: a "room price" is a price. */
export const NAMES = new RegExp(
  `(?:^|[\\s./-])${either(NAMED)}[.:]?$|(?:nummer|nr\\.?|code|kennung)$|^(?:ال)?${either(NAMED_IN_ARABIC)}(?![\\p{L}])`,
  'iu',
);
const IS_YEAR = new RegExp(`^(?:${YEAR})$`, 'iu');
export const COUNTS = /^(?:number|no\.?|nr\.?|#) of\s|^(?:an)?zahl\s|^عدد\s/iu;
const MONEY = new RegExp(
  [
    String.raw`\p{Sc}(?!\d)|(?<!\p{L})(?:prices?|costs?|amounts?|totals?(?= *(?:$|\())|fees?|rent|salary|pay|wages?|profit|balance|tax|vat|budget|income|expenses|savings`,
    'summe|gebühr|gehalt|saldo|mwst|einnahmen|ausgaben',
    '(?:ال)?(?:سعر|تكلفة|مبلغ|[إا]جمالي|رسوم|[إا]يجار|راتب|رصيد|[أا]جر|ربح|ضريبة|قيمة|مصاريف|مصروف|توفير|ثمن)',
  ].join('|') + String.raw`)(?!\p{L})|(?:preis|kosten|betrag|miete|steuer|lohn|erstattung|beitrag|gewinn)$`,
  'iu',
);
/** "Member no. (old)" is a member's number. */
const plain = (heading: string) =>
  heading
    .replace(/\([^)]*\)/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();

export interface ColumnMeaning {
  /** Its texts stay as they are written, and its numbers have no thousands commas. */
  isNamed: boolean;
  isYear: boolean;
  isMoney: boolean;
}

export function meaningOf(heading: string): ColumnMeaning {
  const text = plain(heading);
  const isNamed = NAMES.test(text) && !COUNTS.test(text);
  return {
    isNamed,
    isYear: IS_YEAR.test(text),
    isMoney: !isNamed && MONEY.test(heading),
  };
}
