// The tasks of a meeting: the user's own to schedule, everybody else's to hand over.
import { ArrowUpRight } from 'lucide-react';
import { failureText } from '../../../../shared/bridge/ipc-error-text.ts';
import type { Sayable } from '../../../../shared/language/said.ts';
import type { TaskDestination } from '../../../../shared/meetings/records.ts';
import { isReadyToAssign, type Wrap, type WrapTask } from '../../../../shared/meetings/wrap.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { Badge } from '../../../kit/controls/chips.tsx';
import { UNEXPLAINED } from '../../../kit/data/use-action.ts';
import { Select } from '../../../kit/controls/fields.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { List, ListItem } from '../../../kit/layout/card.tsx';
import { Muted, Section } from '../../../kit/layout/page.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { NameAvatar } from '../avatar.tsx';
import { shownName } from '../shown-name.ts';
import { destinationLabels } from '../destinations.ts';
import { Facts } from '../facts.tsx';
import { HandleField } from '../people/handle-field.tsx';
import type { WrapActions } from './use-wrap-actions.ts';

/** They take mail and events, not a teammate's task. */
const NOT_FOR_TASKS: readonly TaskDestination[] = ['gmail', 'calendar'];

interface TaskProps {
  destinations: readonly TaskDestination[];
  actions: WrapActions;
  onWrap: (wrap: Wrap) => void;
  onFlash: (message: Sayable) => void;
}

function WrapTaskRow({ task, destinations, actions, onWrap, onFlash }: TaskProps & { task: WrapTask }) {
  const t = useTranslate();
  const { id, title, mine, status, ownerName, ownerPersonId, due, duePhrase, destination } = task;
  const { blocked, externalRef } = task;
  const owner = shownName(ownerName, t);
  const { busy, run } = actions;
  const isDone = status === 'assigned' || status === 'scheduled';
  const when = duePhrase || (due ? t('due {date}', { date: due }) : t('no date'));
  const choices = (['none', ...destinations] as const).filter((each) => !NOT_FOR_TASKS.includes(each));
  const places = choices.includes(destination) ? choices : [...choices, destination];

  async function choose(chosen: TaskDestination): Promise<void> {
    try {
      const wrap = await dorvane.meet.updateTask(id, { destination: chosen });
      if (wrap) onWrap(wrap);
    } catch (error) {
      onFlash(failureText(error, UNEXPLAINED));
    }
  }

  async function showUnblocked(): Promise<void> {
    const wrap = await dorvane.meet.wrap().catch(() => null);
    if (wrap) onWrap(wrap);
  }

  const canNameOwner = ownerPersonId !== null && (destination === 'linear' || destination === 'notion');
  const controls = mine ? (
    <Button
      size="sm"
      disabled={busy !== null}
      busy={busy === id}
      onClick={() => run(id, () => dorvane.meet.schedule(id))}
    >
      {t('Schedule')}
    </Button>
  ) : (
    <Row>
      <Select
        label={t('Where this task goes')}
        hideLabel
        value={destination}
        options={places.map((value) => ({ value, label: t(destinationLabels[value]) }))}
        onChange={(chosen) => void choose(chosen)}
      />
      <Button
        size="sm"
        disabled={busy !== null || blocked !== null || destination === 'none'}
        busy={busy === id}
        title={blocked ? t(blocked) : undefined}
        onClick={() => run(id, () => dorvane.meet.assign(id))}
      >
        {t('Assign')}
      </Button>
    </Row>
  );
  return (
    <ListItem
      leading={!mine && <NameAvatar name={owner} />}
      title={<Words text={title} />}
      description={<Facts of={[!mine && owner, when, t(destinationLabels[destination])]} />}
      actions={
        isDone ? (
          <Badge tone="success" title={externalRef ?? undefined}>
            {t(status === 'assigned' ? 'Assigned' : 'Scheduled')}
            {externalRef && <ArrowUpRight size={12} aria-hidden />}
          </Badge>
        ) : (
          controls
        )
      }
    >
      {blocked &&
        !isDone &&
        (canNameOwner ? (
          <HandleField
            personId={ownerPersonId}
            kind={destination}
            label={t(blocked)}
            onSaved={() => void showUnblocked()}
          />
        ) : (
          <Muted>{t(blocked)}</Muted>
        ))}
    </ListItem>
  );
}

export function TasksTab({ wrap, ...rest }: TaskProps & { wrap: Wrap }) {
  const t = useTranslate();
  const { busy, run } = rest.actions;
  const open = wrap.tasks.filter(({ status }) => status !== 'dismissed');
  const ready = open.filter(isReadyToAssign);
  // What was not read may hold some.
  const noneYet = (wrap.unread || wrap.unheardMs) && t('None found yet.');
  const groups = [
    {
      title: t('Yours'),
      tasks: open.filter(({ mine }) => mine),
      empty: noneYet || t("You didn't take anything on."),
    },
    {
      title: t('Theirs'),
      tasks: open.filter(({ mine }) => !mine),
      empty: noneYet || t('Nobody else took anything on.'),
    },
  ];
  return (
    <Stack gap={6}>
      {groups.map(({ title, tasks, empty }) => (
        <Section
          key={title}
          title={title}
          description={tasks.length === 1 ? t('1 task') : t('{count} tasks', { count: tasks.length })}
        >
          {tasks.length === 0 ? (
            <Muted>{empty}</Muted>
          ) : (
            <List>
              {tasks.map((task) => (
                <WrapTaskRow key={task.id} task={task} {...rest} />
              ))}
            </List>
          )}
        </Section>
      ))}
      {ready.length > 0 && (
        <Row>
          <Button
            variant="primary"
            disabled={busy !== null}
            busy={busy === 'all'}
            onClick={() => run('all', () => dorvane.meet.assignAll(wrap.meetingId))}
          >
            {busy === 'all' ? t('Assigning…') : t('Assign all {count}', { count: ready.length })}
          </Button>
        </Row>
      )}
    </Stack>
  );
}
