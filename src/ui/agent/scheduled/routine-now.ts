// What a routine does right now, once its time has come: every list of routines says it in the same words.
import type { ListedRoutine } from '../../../shared/agent/routines/routine.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { useNow } from '../../kit/data/use-timers.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';

/** A due routine starts within half a minute, and the page is to tell before that. */
const CHECK_MS = 3 * SECOND_MS;

type RoutineTimes = Pick<ListedRoutine, 'running' | 'enabled' | 'nextRunAt'>;

/** Empty while the routine waits for its time. */
export function useRoutineNow({ running, enabled, nextRunAt = Infinity }: RoutineTimes): string {
  const t = useTranslate();
  const now = useNow(CHECK_MS);
  if (running) return t('running now');
  return enabled && nextRunAt <= now ? t('its time has come, so it starts as soon as it can') : '';
}
