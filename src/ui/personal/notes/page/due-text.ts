// When something is or was due, in the interface's language: "Tomorrow at 09:00".
import { calendarDistance, shortDate } from '../../../../shared/notes/due-text.ts';
import { timeOfDay } from '../../../../shared/language/local-times.ts';
import { useToday } from '../../../kit/data/use-timers.ts';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';

const NEAR_DAYS = new Map([
  [-1, phrase('Yesterday at {time}')],
  [0, phrase('Today at {time}')],
  [1, phrase('Tomorrow at {time}')],
]);

export function useDueText(): (at: number) => string {
  const t = useTranslate();
  const { code } = useUiLanguage();
  useToday();
  return (at) => {
    const time = timeOfDay(at, code);
    const near = NEAR_DAYS.get(calendarDistance(at));
    return near ? t(near, { time }) : t('{date} at {time}', { date: shortDate(at, code), time });
  };
}
