// Days as the meeting pages write them.
import type { WrapTask } from '../../../shared/meetings/wrap.ts';
import { useTranslate, useUiLanguage } from '../../kit/language/language-provider.tsx';
import { localeFor } from '../../kit/language/ui-language.ts';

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

/** "tomorrow at 3 · Thu 6 Mar": as it was said, with the day that it meant. Empty without either. */
export function useDeadline(): (task: Pick<WrapTask, 'due' | 'duePhrase'>) => string {
  const t = useTranslate();
  const shortDate = useShortDate();
  return ({ due, duePhrase }) =>
    duePhrase
      ? joined(duePhrase, due && shortDate(`${due}T00:00`))
      : due
        ? t('due {date}', { date: due })
        : '';
}

/** Parts of a line of facts, without the empty ones. */
export function joined(...parts: (string | false | null | undefined)[]): string {
  return parts.filter(Boolean).join(' · ');
}
