// Where the user is, as far as the computer's time zone and language tell it: for the days of the weekend, and for the
// hours of prayer. The time zone goes first, since many people in Cairo use Windows in English.

interface Place {
  region: string;
  latitude: number;
  longitude: number;
}

/** Time zones whose people speak Arabic, with the city that names each. */
const PLACES: ReadonlyMap<string, Place> = new Map(
  (
    [
      ['Africa/Cairo', 'EG', 30.05, 31.25],
      ['Asia/Riyadh', 'SA', 24.63, 46.72],
      ['Asia/Dubai', 'AE', 25.3, 55.3],
      ['Asia/Kuwait', 'KW', 29.33, 47.98],
      ['Asia/Qatar', 'QA', 25.28, 51.53],
      ['Asia/Bahrain', 'BH', 26.38, 50.58],
      ['Asia/Muscat', 'OM', 23.6, 58.58],
      ['Asia/Aden', 'YE', 12.75, 45.2],
      ['Asia/Baghdad', 'IQ', 33.35, 44.42],
      ['Asia/Amman', 'JO', 31.95, 35.93],
      ['Asia/Beirut', 'LB', 33.88, 35.5],
      ['Asia/Damascus', 'SY', 33.5, 36.3],
      ['Asia/Gaza', 'PS', 31.5, 34.47],
      ['Asia/Hebron', 'PS', 31.53, 35.1],
      ['Africa/Khartoum', 'SD', 15.6, 32.53],
      ['Africa/Tripoli', 'LY', 32.9, 13.18],
      ['Africa/Tunis', 'TN', 36.8, 10.18],
      ['Africa/Algiers', 'DZ', 36.78, 3.05],
      ['Africa/Casablanca', 'MA', 33.65, -7.58],
      ['Africa/Nouakchott', 'MR', 18.1, -15.95],
    ] as const
  ).map(([zone, region, latitude, longitude]) => [zone, { region, latitude, longitude }]),
);

const SATURDAY_AND_SUNDAY: readonly number[] = [6, 0];

/** Null where the time zone says nothing of it. */
export function homePlace(): Place | null {
  return PLACES.get(new Intl.DateTimeFormat().resolvedOptions().timeZone) ?? null;
}

/** As `Intl` gives it, where the types do not know it yet. */
interface WeekInfo {
  /** From 1 for Monday to 7 for Sunday. */
  weekend: number[];
}

/** As `getDay` counts. */
export function weekendDays(): readonly number[] {
  const region = homePlace()?.region;
  const locale: Intl.Locale & { getWeekInfo?(): WeekInfo } = new Intl.Locale(
    region ? `und-${region}` : new Intl.DateTimeFormat().resolvedOptions().locale,
  );
  return locale.getWeekInfo?.().weekend.map((day) => day % 7) ?? SATURDAY_AND_SUNDAY;
}

/** As `getDay` counts. */
export function workingDays(): number[] {
  const weekend = weekendDays();
  return [0, 1, 2, 3, 4, 5, 6].filter((day) => !weekend.includes(day));
}
