// Which language a document is in: its date is written in it, and its words are broken at the ends of lines by its rules.
import type { CalloutKind } from '../../../../shared/documents/callouts.ts';

/** Left out, a callout has its usual label. */
export type CalloutLabels = Readonly<Partial<Record<CalloutKind, string>>>;

interface Language {
  locale: string;
  contents: string;
  callouts: CalloutLabels;
}

/** For a note, a tip, what is important, a warning, and a call for caution. */
function labels(words: string): CalloutLabels {
  const [note, tip, important, warning, caution] = words.split(', ');
  return { note, tip, important, warning, caution };
}

const ENGLISH: Language = { locale: 'en-GB', contents: 'Contents', callouts: {} };
const ARABIC: Language = { locale: 'ar-EG', contents: 'المحتويات', callouts: {} };

/** With small words that every text of theirs has, and hardly any other, and those that head the columns of tables. */
const OTHERS: readonly [Language, words: string][] = [
  [
    { locale: 'de', contents: 'Inhalt', callouts: labels('Hinweis, Tipp, Wichtig, Warnung, Achtung') },
    'der, die, das, und, ist, nicht, mit, für, ein, eine, den, dem, von, zum, zur, bis, ich, wir, Sie, Datum, Summe, gesamt, Betrag, Anzahl, Preis, Kosten, Stunden, Monat, Einnahmen, Einnahme, Ausgaben, Ausgabe',
  ],
  [
    {
      locale: 'fr',
      contents: 'Sommaire',
      callouts: labels('Remarque, Conseil, Important, Attention, Danger'),
    },
    'le, la, les, des, et, est, une, du, pour, que, dans, avec, nous, vous, au, montant, prix, nom, mois, heures, somme',
  ],
  [
    { locale: 'es', contents: 'Índice', callouts: labels('Nota, Consejo, Importante, Aviso, Atención') },
    'el, la, los, las, y, es, una, del, para, que, por, con, su, al, fecha, importe, precio, nombre, mes, horas',
  ],
  [
    { locale: 'it', contents: 'Indice', callouts: labels('Nota, Consiglio, Importante, Avviso, Attenzione') },
    'il, la, gli, e, è, una, della, del, per, che, con, di, non, al, importo, prezzo, nome, mese, ore, totale',
  ],
  [
    { locale: 'pt', contents: 'Índice', callouts: labels('Nota, Dica, Importante, Aviso, Atenção') },
    'o, a, os, as, e, é, uma, da, do, para, que, com, não, em, valor, preço, nome, mês, horas',
  ],
  [
    {
      locale: 'nl',
      contents: 'Inhoud',
      callouts: labels('Opmerking, Tip, Belangrijk, Waarschuwing, Let op'),
    },
    'de, het, een, en, is, niet, met, voor, van, op, wij, u, bedrag, prijs, naam, maand, uren, totaal',
  ],
  [
    { locale: 'tr', contents: 'İçindekiler', callouts: labels('Not, İpucu, Önemli, Uyarı, Dikkat') },
    've, bir, bu, için, ile, olarak, değil, da, de, tarih, tutar, fiyat, toplam, saat',
  ],
  [
    {
      locale: 'pl',
      contents: 'Spis treści',
      callouts: labels('Uwaga, Wskazówka, Ważne, Ostrzeżenie, Ostrożnie'),
    },
    'i, w, na, z, do, nie, jest, się, oraz, że, dla, kwota, cena, nazwa, suma, razem',
  ],
];
const ENGLISH_WORDS =
  'the, and, of, to, a, is, in, for, with, on, you, we, I, are, by, at, this, that, be, will, from, per, date, total, amount, price, name, cost, hours, month, year, paid';

const LANGUAGES = [ENGLISH, ...OTHERS.map(([language]) => language)];

/** By each of those words, the places of its languages among all. */
const placesOf = Map.groupBy(
  [ENGLISH_WORDS, ...OTHERS.map(([, words]) => words)].flatMap((words, place) =>
    words.split(', ').map((word) => ({ word: word.toLowerCase(), place })),
  ),
  ({ word }) => word,
);

/** How many of its words each language has in a text. */
function hitsIn(text: string): number[] {
  const hits = LANGUAGES.map(() => 0);
  for (const word of text.toLowerCase().match(/[\p{L}\p{N}_]+/gu) ?? [])
    for (const { place } of placesOf.get(word) ?? []) hits[place] = (hits[place] ?? 0) + 1;
  return hits;
}

const FEWEST_TO_TELL = 2;

/** Empty for a text that has too few words of any one language. */
export function surelyWrittenIn(text: string): string {
  const hits = hitsIn(text);
  const most = Math.max(...hits);
  const isSure = most >= FEWEST_TO_TELL && hits.filter((each) => each === most).length === 1;
  return isSure ? (LANGUAGES[hits.indexOf(most)]?.locale ?? '') : '';
}

export function languageOf(text: string, rtl: boolean): Language {
  if (rtl) return ARABIC;
  const hits = hitsIn(text);
  return LANGUAGES[hits.indexOf(Math.max(...hits))] ?? ENGLISH;
}

/** Months as they are called from Lebanon to Iraq. */
const LEVANTINE = /كانون|شباط|آذار|نيسان|أيار|حزيران|تموز|أيلول|تشرين/u;

/** In which way a date is written that stands above a text: with its digits, and with its names of the months. */
export function dateLocale(text: string, locale: string): string {
  if (!locale.startsWith('ar')) return locale;
  const own = LEVANTINE.test(text) ? 'ar-JO' : locale;
  const isWestern = /[0-9]/.test(text) && !/[٠-٩]/.test(text);
  return `${own}-u-nu-${isWestern ? 'latn' : 'arab'}`;
}
