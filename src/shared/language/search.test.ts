import { expect, test } from 'vitest';
import { answersTo, isSameName, meantBy } from './names.ts';
import { holdsPhrase, phraseOf, searchFor, searchForm } from './search.ts';

test.for<[string, string]>([
  ['الأجرة السنوية ٢٠٢٥', 'الاجره السنويه 2025'],
  ['مُحَمَّــد علی', 'محمد على'],
  ['Café Nguyễn, Straße 5', 'CAFE NGUYEN, Strasse ٥'],
  ['Søren’s “Q3–report”\u200F', 'soren\'s "q3-report"'],
  ['İstanbul  №7', 'istanbul no7'],
])('%s is looked for as %s', ([one, other]) => {
  expect(searchForm(one)).toBe(searchForm(other));
});

test.for<[string, string, boolean]>([
  ['كم الفاتورة؟', 'فاتورة', false],
  ['الفاتورة', 'وصلت فاتورة مايو', true],
  ['للفاتورة', 'راجع بالفاتورة', true],
  ['may BUDGET', 'The budget (final) for May', true],
  ['dont wifi', 'Don’t forget the Wi-Fi', true],
  ['10-15', 'room 1015', false],
  ['.pdf', 'pdfs.txt', false],
  ['', 'anything', true],
])('a search for "%s" in "%s": %s', ([query, text, isFound]) => {
  expect(searchFor(query).isIn(searchForm(text))).toBe(isFound);
});

test('a phrase is found as it stands, whatever parts its words', () => {
  const text = 'See “Annual rent”:  عقد الإيجار  السنوي, signed';
  const found = ['annual RENT', 'الايجار السنوى', 'rent annual'].map((phrase) =>
    phraseOf(phrase).spanIn(text),
  );
  expect(found.map((span) => span && text.slice(span.start, span.end))).toEqual([
    'Annual rent',
    'الإيجار  السنوي',
    null,
  ]);
  expect(searchFor('rent see').placeIn(text)).toBe(0);
  expect(holdsPhrase('The invoice is unpaid', 'paid invoice')).toBe(false);
});

test('a name is its words, and an exact one goes before one that is spelt otherwise', () => {
  expect(isSameName('عبد الله', 'عبدالله') && isSameName('Wi-Fi', 'wifi')).toBe(true);
  expect(answersTo('احمد صلاح', 'أحمد') && answersTo('المحاسب', 'محاسب')).toBe(true);
  expect(isSameName('C#', 'C') || isSameName('C++', 'C')).toBe(false);
  expect(answersTo('Juliana', 'Ana') || answersTo('Ana', '')).toBe(false);
  const meant = (said: string, ...names: string[]) => meantBy(names, said, (name) => [name]);
  expect(meant('سارة', 'ساره', 'سارة', 'سارة علي')).toEqual(['سارة']);
  expect(meant('Zoe', 'Zoë', 'Zoe Lind')).toEqual(['Zoë']);
  expect(meant('Ana', 'Ana Ruiz', 'Ana Lopez', 'Banana')).toEqual(['Ana Ruiz', 'Ana Lopez']);
  expect(meant('لأحمد', 'احمد صلاح', 'Sara')).toEqual(['احمد صلاح']);
  expect(meant('للمحاسب', 'المحاسب')).toEqual(['المحاسب']);
  expect(meant('لسامية', 'سامي فتحي')).toEqual([]);
  expect(meant('ليلى', 'يلى', 'ليلى حسن')).toEqual(['ليلى حسن']);
  expect(meant('❤️', '❤️', 'Mum')).toEqual(['❤️']);
});
