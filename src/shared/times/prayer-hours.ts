// When a prayer is on a day, where the user lives: "after Asr" is half past two in winter and half past four in summer.
import { CalculationMethod, type CalculationParameters, Coordinates, PrayerTimes } from 'adhan';
import { homePlace } from './home.ts';
import type { Prayer } from './words/time-words.ts';

/** Where the place is not known. */
const USUAL_HOURS: Record<Prayer, number> = {
  fajr: 5,
  sunrise: 7,
  dhuhr: 12,
  asr: 16,
  maghrib: 18,
  isha: 20,
};

/** How each country reckons. The others follow the Muslim World League. */
const METHODS: Readonly<Record<string, () => CalculationParameters>> = {
  EG: CalculationMethod.Egyptian,
  SA: CalculationMethod.UmmAlQura,
  AE: CalculationMethod.Dubai,
  KW: CalculationMethod.Kuwait,
  QA: CalculationMethod.Qatar,
};

export function prayerOn(day: Date, prayer: Prayer): number {
  const place = homePlace();
  if (!place) return new Date(day).setHours(USUAL_HOURS[prayer], 0, 0, 0);
  const method = METHODS[place.region] ?? CalculationMethod.MuslimWorldLeague;
  const times = new PrayerTimes(new Coordinates(place.latitude, place.longitude), day, method());
  return times[prayer].getTime();
}
