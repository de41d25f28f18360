// Which language a document is in: its date is written in it, and its words are broken at the ends of lines by its rules.
import { countMatches } from '../../../../shared/text/strings.ts';
import { anyOf, WORD_END, WORD_START } from '../../../../shared/text/word-sets.ts';

interface Language {
  locale: string;
  contents: string;
}

const ENGLISH: Language = { locale: 'en-GB', contents: 'Contents' };
const ARABIC: Language = { locale: 'ar-EG', contents: 'المحتويات' };

/** With small words that every text of theirs has, and hardly any other, and those that head the columns of tables. */
const OTHERS: readonly [Language, words: string][] = [
  [
    { locale: 'de', contents: 'Inhalt' },
    'der, die, das, und, ist, nicht, mit, für, ein, eine, den, dem, von, zum, zur, bis, ich, wir, Sie, Datum, Summe, gesamt, Betrag, Anzahl, Preis, Kosten, Stunden, Monat, Einnahmen, Einnahme, Ausgaben, Ausgabe',
  ],
  [
    { locale: 'fr', contents: 'Sommaire' },
    'le, la, les, des, et, est, une, du, pour, que, dans, avec, nous, vous, au, montant, prix, nom, mois, heures, somme',
  ],
  [
    { locale: 'es', contents: 'Índice' },
    'el, la, los, las, y, es, una, del, para, que, por, con, su, al, fecha, importe, precio, nombre, mes, horas',
  ],
  [
    { locale: 'it', contents: 'Indice' },
    'il, la, gli, e, è, una, della, del, per, che, con, di, non, al, importo, prezzo, nome, mese, ore, totale',
  ],
  [
    { locale: 'pt', contents: 'Índice' },
    'o, a, os, as, e, é, uma, da, do, para, que, com, não, em, valor, preço, nome, mês, horas',
  ],
  [
    { locale: 'nl', contents: 'Inhoud' },
    'de, het, een, en, is, niet, met, voor, van, op, wij, u, bedrag, prijs, naam, maand, uren, totaal',
  ],
  [
    { locale: 'tr', contents: 'İçindekiler' },
    've, bir, bu, için, ile, olarak, değil, da, de, tarih, tutar, fiyat, toplam, saat',
  ],
  [
    { locale: 'pl', contents: 'Spis treści' },
    'i, w, na, z, do, nie, jest, się, oraz, że, dla, kwota, cena, nazwa, suma, razem',
  ],
];
const ENGLISH_WORDS =
  'the, and, of, to, a, is, in, for, with, on, you, we, I, are, by, at, this, that, be, will, from, per, date, total, amount, price, name, cost, hours, month, year, paid';

const counted = [[ENGLISH, ENGLISH_WORDS] as const, ...OTHERS].map(([language, words]) => ({
  language,
  pattern: new RegExp(`${WORD_START}${anyOf(words)}${WORD_END}`, 'giu'),
}));

export function languageOf(text: string, rtl: boolean): Language {
  if (rtl) return ARABIC;
  const hits = counted.map(({ pattern }) => countMatches(text, pattern));
  return counted[hits.indexOf(Math.max(...hits))]?.language ?? ENGLISH;
}
