// Reminders and routines that are coming up. Alarms have a list of their own.
import { Bell, CalendarClock, Trash2 } from 'lucide-react';
import { memo } from 'react';
import { saidRepetition } from '../../../../shared/agent/routines/schedule.ts';
import type { UpcomingItem } from '../../../../shared/notes/reminder.ts';
import { describeRepeat } from '../../../../shared/notes/repeat.ts';
import { useRoutineNow } from '../../../agent/scheduled/routine-now.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button, IconButton } from '../../../kit/controls/button.tsx';
import { deleteWithUndo } from '../../../kit/controls/deletions.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { Card, IconTile, List, ListItem } from '../../../kit/layout/card.tsx';
import { Muted, Section } from '../../../kit/layout/page.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import { useDueText } from './due-text.ts';
import { tellInView } from './in-view.ts';

const ONCE = describeRepeat('none');

function RoutineStatus({ running, dueAt, status }: Pick<UpcomingItem, 'running' | 'dueAt' | 'status'>) {
  const t = useTranslate();
  const rightNow = useRoutineNow({ running, enabled: true, nextRunAt: dueAt });
  return ` · ${rightNow || t(status)}`;
}

interface ItemsProps {
  items: readonly UpcomingItem[];
  onDone: () => void;
}

function Items({ items, onDone }: ItemsProps) {
  const t = useTranslate();
  const dueText = useDueText();

  function settle(work: Promise<unknown>): void {
    void work
      .catch((error: unknown) => console.warn('[notes] could not change the reminder:', error))
      .finally(onDone);
  }

  return (
    <List>
      {items.map(({ kind, id, label, dueAt, repeat, schedule, status, running }) => (
        <ListItem
          key={`${kind}-${id}`}
          leading={<IconTile icon={kind === 'reminder' ? Bell : CalendarClock} size={32} />}
          title={
            <span ref={status === 'overdue' ? tellInView(id) : undefined}>
              <Words text={label} />
            </span>
          }
          description={
            <>
              {status === 'overdue' ? t('Was due: {when}', { when: dueText(dueAt) }) : dueText(dueAt)} ·{' '}
              <bdi>{t(schedule ? saidRepetition(schedule) : repeat)}</bdi>
              {kind === 'routine' && <RoutineStatus {...{ running, dueAt, status }} />}
            </>
          }
          actions={
            kind === 'reminder' && (
              <Row gap={1}>
                <Button size="sm" onClick={() => settle(dorvane.reminders.done(id))}>
                  {t('Done')}
                </Button>
                {/* "Done" is about one time, and it comes again. */}
                {repeat !== ONCE && (
                  <IconButton
                    quiet
                    label={t('Delete')}
                    onClick={() =>
                      deleteWithUndo({
                        id,
                        name: label,
                        remove: () => dorvane.reminders.remove(id).then(onDone),
                        onUndone: onDone,
                      })
                    }
                  >
                    <Trash2 size={16} aria-hidden />
                  </IconButton>
                )}
              </Row>
            )
          }
        />
      ))}
    </List>
  );
}

interface ComingUpProps {
  upcoming: readonly UpcomingItem[] | undefined;
  onDone: () => void;
}

/** Not drawn again with each letter that is typed: writing a hundred dates takes a while. */
export const ComingUp = memo(function ComingUp({ upcoming, onDone }: ComingUpProps) {
  const t = useTranslate();
  if (!upcoming) return null;
  const items = upcoming.filter(({ alarm }) => !alarm);
  const past = items.filter(({ status }) => status === 'overdue');
  const coming = items.filter(({ status }) => status !== 'overdue');
  return (
    <>
      {past.length > 0 && (
        <Section title={t('Not marked done')}>
          <Items items={past} onDone={onDone} />
        </Section>
      )}
      {coming.length > 0 && (
        <Section title={t('Coming up')}>
          <Items items={coming} onDone={onDone} />
        </Section>
      )}
      {items.length === 0 && (
        <Section title={t('Coming up')}>
          <Card>
            <Muted>
              {t(
                'No reminder or routine is due. A reminder tells you something; a routine does the work. Both show up here.',
              )}
            </Muted>
          </Card>
        </Section>
      )}
    </>
  );
});
