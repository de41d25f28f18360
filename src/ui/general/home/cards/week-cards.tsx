// What is scheduled, and the time saved this week.
import { CalendarClock } from 'lucide-react';
import { useMemo } from 'react';
import { isPast, type ListedRoutine } from '../../../../shared/agent/routines/routine.ts';
import { describeSchedule } from '../../../../shared/agent/routines/schedule.ts';
import { sum } from '../../../../shared/basics/numbers.ts';
import { typingSpeed } from '../../../../shared/grow/counts.ts';
import type { WeekDay } from '../../../../shared/grow/play/state.ts';
import { useRoutineNow } from '../../../agent/scheduled/routine-now.ts';
import { savedText } from '../../../agent/sessions/saved-text.ts';
import { useCanTellAgent } from '../../../kit/data/what-works.tsx';
import { useEmptyText } from '../../../kit/incognito/incognito.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Card, IconTile } from '../../../kit/layout/card.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { shortDuration } from '../../../kit/language/time-texts.ts';
import { Words } from '../../../kit/language/words.tsx';
import { weeklySavings } from '../figures.ts';
import type { HomeLists } from '../use-home-lists.ts';
import styles from './cards.module.css';

const MAX_ROUTINES = 5;

function Times({ routine }: { routine: ListedRoutine }) {
  const t = useTranslate();
  const rightNow = useRoutineNow(routine);
  return (
    <small>
      <bdi>{[describeSchedule(routine.schedule, t), rightNow].filter(Boolean).join(' · ')}</bdi>
    </small>
  );
}

export function ScheduledList({ routines }: { routines: readonly ListedRoutine[] }) {
  const t = useTranslate();
  const canTellAgent = useCanTellAgent();
  const nothing = useEmptyText(
    canTellAgent
      ? phrase(
          'No task is scheduled. Say “every weekday at nine…” while talking to the agent and it saves itself here.',
        )
      : phrase('No task is scheduled. Write on the Agent page what should happen, and when.'),
  );
  const shown = routines
    .filter((routine) => routine.enabled && routine.schedule.kind !== 'manual' && !isPast(routine))
    .slice(0, MAX_ROUTINES);
  return (
    <Card className={styles.small}>
      <h2>{t('Scheduled')}</h2>
      {shown.map((routine) => (
        <a key={routine.id} href="#/scheduled" className={styles.routine}>
          <IconTile icon={CalendarClock} size={32} />
          <span>
            <strong>
              <Words text={routine.name} />
            </strong>
            <Times routine={routine} />
          </span>
        </a>
      ))}
      {shown.length === 0 && <Muted>{t(nothing)}</Muted>}
    </Card>
  );
}

function SavingsTile({ saved, line, count }: { saved: string; line: string; count: string }) {
  return (
    <Card className={styles.tile}>
      <b>
        <bdi>{saved}</bdi>
      </b>
      <p>{line}</p>
      <strong>{count}</strong>
    </Card>
  );
}

export function SavingsTiles({
  lists: { history, ledger, now },
  typingWpm,
  week,
}: {
  lists: HomeLists;
  typingWpm: number;
  /** Undefined until it is known. */
  week: readonly WeekDay[] | undefined;
}) {
  const t = useTranslate();
  const wpm = typingSpeed(typingWpm);
  const { ms, dictations, allTyped, agentMs } = useMemo(
    () => weeklySavings(history, ledger, wpm, now),
    [history, ledger, wpm, now],
  );
  // The tasks done of the Progress page, whether they saved any time or not.
  const tasks = week && sum(week.map((day) => day.tasks));
  const typed = t(dictations === 1 ? '{n} dictation typed' : '{n} dictations typed', { n: dictations });
  const written = t(dictations === 1 ? '{n} dictation' : '{n} dictations', { n: dictations });
  return (
    <div className={styles.tiles}>
      <SavingsTile
        saved={shortDuration(ms, t)}
        line={t('saved by dictating this week, against typing at {wpm} wpm', { wpm })}
        count={allTyped ? typed : written}
      />
      <SavingsTile
        saved={savedText(agentMs, t)}
        line={t('saved by the agent this week (estimated)')}
        count={
          tasks === undefined
            ? ''
            : t(tasks === 1 ? '{n} task done for you' : '{n} tasks done for you', { n: tasks })
        }
      />
    </div>
  );
}
