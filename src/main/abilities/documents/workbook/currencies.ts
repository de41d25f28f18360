// How people write currencies in a table: by code, by sign, by the short form of a country, or in words. The forms come with
// the runtime.
import { lazy } from '../../../../shared/basics/lazy.ts';
import { searchForm } from '../../../../shared/language/search.ts';

const CODES: ReadonlySet<string> = new Set(Intl.supportedValuesOf('currency'));
/** Between them, these know the short forms of all countries: "kr" and "Kč", "ر.س.", "лв.". */
const LANGUAGES = ['en', 'de', 'ar', 'ru', 'bg'];
/** Of these the runtime knows only how one is called. */
const SEVERAL_IN_ARABIC = 'دنانير ريالات دراهم جنيهات ليرات دولارات';

function written(language: string, currency: string, currencyDisplay: 'symbol' | 'narrowSymbol' | 'name') {
  const format = new Intl.NumberFormat(language, { style: 'currency', currency, currencyDisplay });
  return format.formatToParts(2).find(({ type }) => type === 'currency')?.value ?? currency;
}

/** "دينارًا" is "دينار", and "kr." is "kr". */
const plain = (form: string) =>
  searchForm(form)
    .replace(/\.$/, '')
    .replace(/(?<=\p{Script=Arabic}{3})ا$/u, '');

/** "Swedish krona" is called "krona", and «دينار أردني» «دينار». */
const shortName = (name: string) =>
  (/\p{Script=Arabic}/u.test(name) ? /^[^\s]+/ : /[^\s-]+$/).exec(name)?.[0] ?? name;

const forms = lazy(() => {
  const signs = new Set<string>();
  const names = new Set(SEVERAL_IN_ARABIC.split(' ').map(plain));
  for (const language of LANGUAGES) {
    const one = new Intl.DisplayNames([language], { type: 'currency' });
    for (const code of CODES) {
      signs.add(plain(written(language, code, 'symbol'))).add(plain(written(language, code, 'narrowSymbol')));
      for (const name of [one.of(code) ?? code, written(language, code, 'name')])
        names.add(plain(name)).add(plain(shortName(name)));
    }
  }
  return { signs, names };
});

const units = lazy(() => {
  const short = Intl.supportedValuesOf('unit').flatMap((unit) =>
    new Intl.NumberFormat('en', { style: 'unit', unit }).formatToParts(2).map(({ value }) => plain(value)),
  );
  return new Set(short);
});

/** A code or a sign, which stand for nothing else: "CHF 40" is an amount, and "ABC 40" a name. */
export const isCurrencySign = (text: string) => CODES.has(text) || /^\p{Sc}$/u.test(text);

const bare = (sign: string) => plain(sign.replace(/["\s.]/g, ''));

const threeDecimals = lazy(() => {
  const digits = (currency: string) =>
    new Intl.NumberFormat('en', { style: 'currency', currency }).resolvedOptions().maximumFractionDigits;
  const codes = [...CODES].filter((code) => digits(code) === 3);
  return new Set(codes.flatMap((code) => [code, bare(written('ar', code, 'symbol'))]));
});

/** Whether a code or a sign is that of a currency with a thousand parts, such as "JOD" and «د.أ». */
export const hasThreeDecimals = (text: string) =>
  threeDecimals().has(text.replace(/["\s]/g, '')) || threeDecimals().has(bare(text));

const namesOfThree = lazy(() => {
  const names = Array.from(threeDecimals(), (code) => (CODES.has(code) ? written('ar', code, 'name') : ''));
  return new Set(names.map((name) => plain(shortName(name))).filter(Boolean));
});

/** Whether a name is that of such a currency too, as «ريال» is that of Oman's. */
export const mayHaveThreeDecimals = (text: string) =>
  hasThreeDecimals(text) || namesOfThree().has(plain(shortName(text.replaceAll('"', '').trim())));

/** Whether a text beside a number makes it an amount of money. "5 L" are litres, and "Mark 7" is a name. */
export function isCurrency(text: string, isBefore: boolean): boolean {
  if (isCurrencySign(text)) return true;
  const form = plain(text);
  if (isBefore) return forms().signs.has(form) && !units().has(form);
  return form.length > 1 && !units().has(form) && (forms().signs.has(form) || forms().names.has(form));
}

/** The signs of the currencies that a text names: "€" for "In EUR". */
export function currencySigns(text: string): string[] {
  const codes = (text.match(/(?<![A-Za-z])[A-Z]{3}(?![A-Za-z])/g) ?? []).filter((code) => CODES.has(code));
  return [...codes.map((code) => written('en', code, 'narrowSymbol')), ...(text.match(/\p{Sc}/gu) ?? [])];
}
