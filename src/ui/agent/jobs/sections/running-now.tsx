// The tasks that are under way at this moment, oldest first.
import { useEffect, useState } from 'react';
import { askedFor } from '../../../../shared/agent/answered-task.ts';
import type { TaskPhase, TaskProgress, TaskState } from '../../../../shared/agent/tasks/task-state.ts';
import { screenUseText } from '../../../../shared/agent/views/indicator.ts';
import { dorvane } from '../../../kit/bridge.ts';
import type { Translate } from '../../../kit/language/phrase.ts';
import { Badge } from '../../../kit/controls/chips.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { OneLine } from '../../../kit/language/one-line.tsx';
import { List, ListItem } from '../../../kit/layout/card.tsx';
import { Section } from '../../../kit/layout/page.tsx';

const ACTIVE_PHASES: readonly TaskPhase[] = ['working', 'waiting', 'asking', 'confirming'];

function useActiveTasks(): TaskState[] {
  const [active, setActive] = useState<TaskState[]>([]);
  useEffect(() => {
    const known = new Map<string, TaskState>();
    let open = true;
    const show = () =>
      setActive(
        [...known.values()]
          .filter(({ phase }) => ACTIVE_PHASES.includes(phase))
          .sort((first, second) => first.startedAt - second.startedAt),
      );
    const unsubscribe = dorvane.taskState.onEvent(({ id, state }) => {
      known.set(id, state);
      show();
    });
    void dorvane.taskState.list().then((states) => {
      // An event that came first is newer than the list.
      for (const state of states) if (!known.has(state.id)) known.set(state.id, state);
      if (open) show();
    });
    return () => {
      open = false;
      unsubscribe();
    };
  }, []);
  return active;
}

function lineOf(
  progress: TaskProgress | undefined,
  { words, status }: Pick<TaskState, 'words' | 'status'>,
  t: Translate,
): string {
  if (progress) return progress.words ? t(progress.words) : progress.line;
  return words ? t(words) : status;
}

export function RunningNowSection() {
  const t = useTranslate();
  const tasks = useActiveTasks();
  if (tasks.length === 0) return null;
  return (
    <Section
      title={t('Running now')}
      description={t(
        'Several tasks run at once. Each works in the background unless it says it needs your screen.',
      )}
    >
      <List>
        {tasks.map(({ id, task, progress, screen, ...state }) => (
          <ListItem
            key={id}
            title={<OneLine text={askedFor(task)} />}
            description={<OneLine text={lineOf(progress, state, t)} />}
            actions={<Badge dot="live">{t(screenUseText(screen))}</Badge>}
          />
        ))}
      </List>
    </Section>
  );
}
