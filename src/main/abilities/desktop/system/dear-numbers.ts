// Telephone numbers whose calls cost far more than others, by the numbering plans of all countries.
import { createRequire } from 'node:module';
import type * as PhoneNumbers from 'libphonenumber-js/max';
import type { CountryCode } from 'libphonenumber-js/max';
import { lazy } from '../../../../shared/basics/lazy.ts';
import { homePlace } from '../../../../shared/times/home.ts';

/** A hundred files, which the start does without. */
const phoneNumbers = lazy((): typeof PhoneNumbers => createRequire(import.meta.url)('libphonenumber-js/max'));

/** A number without its country is dialled from here. */
function ownCountry(): CountryCode | undefined {
  const { locale } = new Intl.DateTimeFormat().resolvedOptions();
  const region = homePlace()?.region ?? new Intl.Locale(locale).region ?? '';
  return phoneNumbers().isSupportedCountry(region) ? region : undefined;
}

export function isDearNumber(number: string): boolean {
  return phoneNumbers().parsePhoneNumberFromString(number, ownCountry())?.getType() === 'PREMIUM_RATE';
}
