// A moment as its local date and time, in the interface's language.
import { useUiLanguage } from '../../kit/language/language-provider.tsx';
import { dateAndTime } from '../../kit/language/time-texts.ts';

export function LocalTime({ at }: { at: string | number }) {
  return <bdi>{dateAndTime(at, useUiLanguage().code)}</bdi>;
}
