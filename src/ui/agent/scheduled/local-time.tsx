// A moment as its local date and time, in the interface's language.
import { dateAndTime } from '../../../shared/language/local-times.ts';
import { useUiLanguage } from '../../kit/language/language-provider.tsx';

export function LocalTime({ at }: { at: string | number }) {
  return <bdi>{dateAndTime(at, useUiLanguage().code)}</bdi>;
}
