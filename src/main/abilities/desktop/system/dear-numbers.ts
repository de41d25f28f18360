// Telephone numbers whose calls cost far more than others, by the numbering plans of all countries.
import { type CountryCode, isSupportedCountry, parsePhoneNumberFromString } from 'libphonenumber-js/max';
import { homePlace } from '../../../../shared/times/home.ts';

/** A number without its country is dialled from here. */
function ownCountry(): CountryCode | undefined {
  const { locale } = new Intl.DateTimeFormat().resolvedOptions();
  const region = homePlace()?.region ?? new Intl.Locale(locale).region ?? '';
  return isSupportedCountry(region) ? region : undefined;
}

export function isDearNumber(number: string, country = ownCountry()): boolean {
  return parsePhoneNumberFromString(number, country)?.getType() === 'PREMIUM_RATE';
}
