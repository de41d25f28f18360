// A moment as its local date and time, in the interface's language.
import { useUiLanguage } from '../kit/language/language-provider.tsx';
import { localeFor } from '../kit/language/ui-language.ts';

export function LocalTime({ at }: { at: string | number }) {
  const locale = localeFor(useUiLanguage().code);
  return <bdi>{new Date(at).toLocaleString(locale, { dateStyle: 'medium', timeStyle: 'short' })}</bdi>;
}
