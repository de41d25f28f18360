// The routines that are due next, soonest first.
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

export function ScheduledTasksSection() {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const routines = useBridgeData(() => dorvane.agent.tasks.list(), {
    reloadOn: (reload) => dorvane.agent.tasks.onChange(() => reload()),
  });
  const due = (routines.data ?? [])
    .flatMap(({ nextRunAt, ...routine }) => (routine.enabled && nextRunAt ? [{ ...routine, nextRunAt }] : []))
    .sort((first, second) => first.nextRunAt - second.nextRunAt);
  if (due.length === 0) return null;
  return (
    <Section title={t('Scheduled')}>
      <List>
        {due.map(({ id, name, instruction, schedule, nextRunAt }) => (
          <ListItem
            key={id}
            title={<Words text={name} />}
            description={
              <>
                <bdi>{describeSchedule(schedule, t)}</bdi> · {t('next')} {dateAndTime(nextRunAt, code)}
              </>
            }
            actions={
              <>
                <CopyButton text={instruction} label="Copy the instruction" />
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
