// Days as the meeting pages write them.
import { localeFor } from '../../../shared/language/local-times.ts';
import { useUiLanguage } from '../../kit/language/language-provider.tsx';

/** "Wed 5 Mar"; empty for a date that cannot be read. */
export function useShortDate(): (date: string | null) => string {
  const { code } = useUiLanguage();
  const locale = code === 'en' ? 'en-GB' : localeFor(code);
  return (date) => {
    const time = new Date(date ?? '');
    if (Number.isNaN(time.getTime())) return '';
    return time.toLocaleDateString(locale, { weekday: 'short', day: 'numeric', month: 'short' });
  };
}

/** Parts of a line of facts, without the empty ones. */
export function joined(...parts: (string | false | null | undefined)[]): string {
  return parts.filter(Boolean).join(' · ');
}
