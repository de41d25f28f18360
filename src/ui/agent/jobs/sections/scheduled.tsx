// The routines that are due next, soonest first.
import type { ListedRoutine } from '../../../../shared/agent/routines/routine.ts';
import { describeSchedule } from '../../../../shared/agent/routines/schedule.ts';
import { dateAndTime } from '../../../../shared/language/local-times.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { LinkButton } from '../../../kit/controls/button.tsx';
import { CopyButton } from '../../../kit/controls/copy-button.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { List, ListItem } from '../../../kit/layout/card.tsx';
import { Section } from '../../../kit/layout/page.tsx';
import { useRoutineNow } from '../../scheduled/routine-now.ts';

const startsAt = ({ running, nextRunAt = Infinity }: ListedRoutine) => (running ? 0 : nextRunAt);

function Times({ routine }: { routine: ListedRoutine }) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const rightNow = useRoutineNow(routine);
  const { schedule, nextRunAt } = routine;
  return (
    <>
      <bdi>{describeSchedule(schedule, t)}</bdi> ·{' '}
      {rightNow || (nextRunAt && `${t('next')} ${dateAndTime(nextRunAt, code)}`)}
    </>
  );
}

export function ScheduledTasksSection() {
  const t = useTranslate();
  const routines = useBridgeData(() => dorvane.agent.tasks.list(), {
    reloadOn: (reload) => dorvane.agent.tasks.onChange(() => reload()),
  });
  const due = (routines.data ?? [])
    .filter(({ enabled, nextRunAt, running }) => running || (enabled && nextRunAt))
    .sort((first, second) => startsAt(first) - startsAt(second));
  if (due.length === 0) return null;
  return (
    <Section title={t('Scheduled')}>
      <List>
        {due.map((routine) => (
          <ListItem
            key={routine.id}
            title={<Words text={routine.name} />}
            description={<Times routine={routine} />}
            actions={
              <>
                <CopyButton text={routine.instruction} label="Copy the instruction" />
                <LinkButton size="sm" href="#/scheduled">
                  {t('Open')}
                </LinkButton>
              </>
            }
          />
        ))}
      </List>
    </Section>
  );
}
