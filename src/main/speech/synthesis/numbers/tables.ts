// The currencies and units that are read in words.
import type { Currency, Unit } from './amounts.ts';

const CENTS = { cent: 'cent', cents: 'cents' };

export const CURRENCIES: readonly Currency[] = [
  {
    written: ['US$', 'USD', '$', 'دولار'],
    english: { one: 'dollar', many: 'dollars', ...CENTS },
    arabic: { one: 'دولار', two: 'دولارين', cent: 'سنت' },
  },
  {
    written: ['€', 'EUR', 'يورو'],
    english: { one: 'euro', many: 'euros', ...CENTS },
    arabic: { one: 'يورو', two: 'يورو', cent: 'سنت' },
  },
  {
    written: ['E£', 'EGP', 'LE', 'L.E.', 'ج.م', 'جنيه مصري', 'جنيه'],
    english: { one: 'Egyptian pound', many: 'Egyptian pounds', cent: 'piaster', cents: 'piasters' },
    arabic: { one: 'جنيه', two: 'جنيهين', cent: 'قرش' },
  },
  {
    written: ['£', 'GBP'],
    english: { one: 'pound', many: 'pounds', cent: 'penny', cents: 'pence' },
    arabic: { one: 'جنيه استرليني', two: 'جنيه استرليني' },
  },
  {
    written: ['SAR', 'ر.س', 'ريال'],
    english: { one: 'Saudi riyal', many: 'Saudi riyals' },
    arabic: { one: 'ريال', two: 'ريالين' },
  },
  {
    written: ['AED', 'د.إ', 'درهم'],
    english: { one: 'dirham', many: 'dirhams' },
    arabic: { one: 'درهم', two: 'درهمين' },
  },
  { written: ['¥', 'JPY'], english: { one: 'yen', many: 'yen' }, arabic: { one: 'ين', two: 'ين' } },
  {
    written: ['₹', 'INR'],
    english: { one: 'rupee', many: 'rupees' },
    arabic: { one: 'روبية', two: 'روبية' },
  },
];

const unit = (written: string, one: string, many: string, arabic: string): Unit => ({
  written: written.split(' '),
  one,
  many,
  arabic,
});

/** In the order in which they are tried. */
export const UNITS: readonly Unit[] = [
  unit('km/h kmh kph', 'kilometer per hour', 'kilometers per hour', 'كيلو في الساعة'),
  unit('mph', 'mile per hour', 'miles per hour', 'ميل في الساعة'),
  unit('km', 'kilometer', 'kilometers', 'كيلو متر'),
  unit('cm', 'centimeter', 'centimeters', 'سنتي'),
  unit('mm', 'millimeter', 'millimeters', 'مللي'),
  unit('kg', 'kilogram', 'kilograms', 'كيلو'),
  unit('mg', 'milligram', 'milligrams', 'مللي جرام'),
  unit('lb lbs', 'pound', 'pounds', 'رطل'),
  unit('oz', 'ounce', 'ounces', 'أونصة'),
  unit('ml', 'milliliter', 'milliliters', 'مللي'),
  unit('kWh', 'kilowatt hour', 'kilowatt hours', 'كيلو وات ساعة'),
  unit('kW', 'kilowatt', 'kilowatts', 'كيلو وات'),
  unit('mAh', 'milliamp hour', 'milliamp hours', 'مللي أمبير'),
  unit('KB', 'kilobyte', 'kilobytes', 'كيلو بايت'),
  unit('MB', 'megabyte', 'megabytes', 'ميجا'),
  unit('GB', 'gigabyte', 'gigabytes', 'جيجا'),
  unit('TB', 'terabyte', 'terabytes', 'تيرا'),
  unit('Mbps', 'megabit per second', 'megabits per second', 'ميجا في الثانية'),
  unit('Gbps', 'gigabit per second', 'gigabits per second', 'جيجا في الثانية'),
  unit('GHz', 'gigahertz', 'gigahertz', 'جيجا هرتز'),
  unit('MHz', 'megahertz', 'megahertz', 'ميجا هرتز'),
  unit('ms', 'millisecond', 'milliseconds', 'مللي ثانية'),
  unit('°C', 'degree celsius', 'degrees celsius', 'درجة'),
  unit('°F', 'degree fahrenheit', 'degrees fahrenheit', 'درجة فهرنهايت'),
];
