// The routines that run on a schedule, and what came of their latest runs.
import { CalendarClock } from 'lucide-react';
import { useState } from 'react';
import type { RoutineChange } from '../../../shared/agent/routines/routine.ts';
import { dorvane } from '../../kit/bridge.ts';
import { deleteWithUndo } from '../../kit/controls/deletions.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useSettings } from '../../kit/data/use-settings.ts';
import { useCanTellAgent } from '../../kit/data/what-works.tsx';
import { hotkeyLabel } from '../../kit/keys/key-names.ts';
import { useEmptyText } from '../../kit/incognito/incognito.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { List } from '../../kit/layout/card.tsx';
import { Page, PageHeader, Section } from '../../kit/layout/page.tsx';
import { EmptyState, Loaded, Notice } from '../../kit/status/states.tsx';
import { onRunStored } from '../agent-page/stored-runs.ts';
import { RecentRuns } from './recent-runs.tsx';
import { RoutineRow } from './routine-row.tsx';

const ABOUT = phrase('Tasks you set up once.');
const HOW_TO_ADD = phrase('Say “every weekday at nine…” while talking to the agent and it lands here.');

export function ScheduledPage() {
  const t = useTranslate();
  const routines = useBridgeData(() => dorvane.agent.tasks.list(), {
    reloadOn: (reload) => dorvane.agent.tasks.onChange(() => reload()),
    area: 'scheduled',
  });
  const runs = useBridgeData(() => dorvane.agent.runs(), { reloadOn: onRunStored, area: 'scheduled' });
  const canTellAgent = useCanTellAgent();
  const { agentHotkey } = useSettings().settings;
  const nothing = useEmptyText(
    canTellAgent
      ? phrase(
          'Nothing saved. Hold {key} and say what should happen, and when. Reminders are on the Notes page.',
        )
      : phrase('Nothing saved. Write on the Agent page what should happen, and when.'),
  );
  const [editingId, setEditingId] = useState<string | null>(null);
  const action = useAction((work: () => Promise<void>) => work());

  const save = (change: RoutineChange) =>
    action.run(async () => {
      routines.set(await dorvane.agent.tasks.save(change));
      if (change.instruction !== undefined) setEditingId(null);
    });

  return (
    <Page>
      <PageHeader title="Scheduled" lede={canTellAgent ? `${t(ABOUT)} ${t(HOW_TO_ADD)}` : ABOUT} />
      {action.error && <Notice tone="danger">{t(action.error)}</Notice>}
      <Loaded from={routines}>
        {(list) =>
          list.length === 0 ? (
            <EmptyState icon={CalendarClock} title={t(nothing, { key: hotkeyLabel(agentHotkey) })} />
          ) : (
            <List>
              {list.map((routine) => (
                <RoutineRow
                  key={routine.id}
                  routine={routine}
                  editing={routine.id === editingId}
                  onEditing={(editing) => setEditingId(editing ? routine.id : null)}
                  onChange={(change) => save({ ...change, id: routine.id })}
                  onRun={() => action.run(() => dorvane.agent.tasks.run(routine.id))}
                  onDelete={() =>
                    deleteWithUndo({
                      id: routine.id,
                      name: routine.name,
                      remove: async () => routines.set(await dorvane.agent.tasks.delete(routine.id)),
                      onUndone: routines.reload,
                    })
                  }
                />
              ))}
            </List>
          )
        }
      </Loaded>
      <Section title={t('Recent runs')}>
        <Loaded from={runs}>{(rows) => <RecentRuns runs={rows} />}</Loaded>
      </Section>
    </Page>
  );
}
