import { expect, it } from 'vitest';
import { arabicNumber } from './arabic.ts';
import { englishNumber } from './english.ts';
import { speakNumbers } from './speak-numbers.ts';

it.each([
  // Money.
  ['It costs $5.50.', 'It costs 5 dollars and 50 cents.'],
  ['$0.99, $1, 5$ and 100 USD', '99 cents, 1 dollar, 5$ and 100 dollars'],
  ['$5-10', '5 to 10 dollars'],
  ['$10k', '10 thousand dollars'],
  ['$5-10M', '5 to 10 million dollars'],
  ['£3.20 or $1,234', '3 pounds and 20 pence or one thousand two hundred thirty-four dollars'],
  ['السعر 50 جنيه', 'السعر خمسين جنيه'],
  ['معايا $2 و €2 و 1 دولار', 'معايا دولارين و اتنين يورو و دولار واحد'],
  ['بسعر $5.50 أو £5.50 أو $5M', 'بسعر خمسة دولار وخمسين سنت أو خمسة ونص جنيه استرليني أو خمسة مليون دولار'],
  // Dates and times.
  ['2024-03-05, 05/03/2024, 25/12/2024', 'March fifth, 2024, May third, 2024, December twenty-fifth, 2024'],
  ['2024-13-05', '2024-13-05'],
  ['يوم 05/03/2024', 'يوم خمسة مارس ألفين وأربعة وعشرين'],
  ['3:00 PM, 3:00, 9:05 am, 14:30, 18:00', "3 PM, 3 o'clock, 9 oh 5 AM, 14 30, 6 PM"],
  ["It's at 3:00 PM. Bring the file.", "It's at 3 PM. Bring the file."],
  ['At 3:00 p.m. on Friday', 'At 3 PM on Friday'],
  ['At 3:00 amazing things', "At 3 o'clock amazing things"],
  ['12:30:45', '12:30:45'],
  [
    'الساعة 9:45 م أو 7:30 صباحا أو 14:20',
    'الساعة عشرة إلا ربع بالليل أو سبعة ونص الصبح أو اتنين وتلت بعد الضهر',
  ],
  // Telephones.
  ['555-123-4567', '5 5 5, 1 2 3, 4 5 6 7'],
  ['1-800-555-0199', '1, 8 0 0, 5 5 5, 0 1 9 9'],
  ['+1 555 123 4567', 'plus 1, 5 5 5, 1 2 3, 4 5 6 7'],
  ['123456', '123456'],
  // Percentages, ordinals, units, magnitudes, ranges.
  ['50% and 5-10%', '50 percent and 5 to 10 percent'],
  ['1st 2nd 3rd 12th 20th 21st', 'first second third twelfth twentieth twenty-first'],
  ['5 km, 1 km, 5 KM, 2 lbs, 25°C', '5 kilometers, 1 kilometer, 5 KM, 2 pounds, 25 degrees celsius'],
  ['5M, 10K, 4K, 5 M, seat 14B', '5 million, 10 thousand, 4K, 5 M, seat 14B'],
  ['1990–2000', '1990 to 2000'],
  ['1234-5678 but 12345-6789', '1234 to five thousand six hundred seventy-eight but 12345-6789'],
  ['about ~5', 'about about 5'],
  ['من 5-10 أو ٣٫٥', 'من خمسة لعشرة أو تلاتة ونص'],
  ['كسبنا 2-1', 'كسبنا اتنين لواحد'],
  // What stays.
  ['COVID-19, A4, mp3, v2.1.0', 'COVID-19, A4, mp3, v2.1.0'],
  ['https://a.com/1,234 C:\\a\\1,234 `1,234` a1@b.com', 'https://a.com/1,234 C:\\a\\1,234 `1,234` a1@b.com'],
  [
    '1. Buy milk\n2. 1,234 eggs, 1234 eggs',
    '1. Buy milk\n2. one thousand two hundred thirty-four eggs, 1234 eggs',
  ],
  ['1) اشتري 3 كتب', '1) اشتري تلاتة كتب'],
  ['no digits', 'no digits'],
])('says "%s" as "%s"', (written, said) => {
  expect(speakNumbers(written)).toBe(said);
});

it('counts in words, and leaves what nobody could say', () => {
  expect([0, 115, 1_000_000, 2_000_034].map(englishNumber)).toEqual([
    'zero',
    'one hundred fifteen',
    'one million',
    'two million thirty-four',
  ]);
  expect([0, 21, 150, 3000, 11_000, 2_500_000].map(arabicNumber)).toEqual([
    'صفر',
    'واحد وعشرين',
    'مية وخمسين',
    'تلات آلاف',
    'حداشر ألف',
    'مليونين وخمسمية ألف',
  ]);
  const endless = '9'.repeat(400);
  expect(speakNumbers(`${endless}th`)).toBe(endless);
  expect(speakNumbers(endless, { language: 'ar' })).toBe(Array(400).fill('تسعة').join(' '));
});
