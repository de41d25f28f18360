// The left column's rows: one for each conversation.
import { askedFor } from '../../../shared/agent/answered-task.ts';
import type { RunRow } from '../../../shared/agent/run-row.ts';
import type { AgentRun } from '../../../shared/agent/run.ts';
import { inOneLine, markdownToPlain } from '../../../shared/markdown/plain-text.ts';
import { Mascot } from '../../kit/brand/mascot.tsx';
import { useToday } from '../../kit/data/use-timers.ts';
import { useEmptyText } from '../../kit/incognito/incognito.tsx';
import { useTranslate, useUiLanguage } from '../../kit/language/language-provider.tsx';
import { phrase, type Translate } from '../../kit/language/phrase.ts';
import { runAnswer } from '../../../shared/agent/tasks/run-answer.ts';
import { OneLine } from '../../kit/language/one-line.tsx';
import styles from './agent-page.module.css';
import {
  listTimeLabel,
  taskItemId,
  taskItemMood,
  taskItemStartedAt,
  taskItemTask,
  type AgentTaskItem,
} from './task-items.ts';

/** More than a row can show. */
const PREVIEW_CHARS = 300;

function secondLine(item: AgentTaskItem, t: Translate): string {
  const preview = ({ result, closing }: AgentRun | RunRow) =>
    inOneLine(markdownToPlain(runAnswer({ result, closing }, t).slice(0, PREVIEW_CHARS)));
  if (item.kind === 'past') return preview(item.run) || t(item.run.outcomeLabel ?? '');
  const { phase, status } = item.view;
  if (phase === 'confirm') return t('Needs your OK');
  return phase === 'ask' ? t('Has a question for you') : preview(item.view) || t(status);
}

interface TaskListProps {
  /** What the list is searched for. */
  search: string;
  items: AgentTaskItem[];
  chosen: AgentTaskItem | undefined;
  level: number;
  onChoose: (runId: string) => void;
}

export function TaskList({ search, items, chosen, level, onChoose }: TaskListProps) {
  const t = useTranslate();
  const { code, dir } = useUiLanguage();
  const nothing = useEmptyText(phrase('Your tasks and their results will be kept here.'));
  useToday();
  if (items.length === 0) {
    const query = search.trim();
    return (
      <p className={styles.noTasks}>{query ? t('No task matches “{query}”.', { query }) : t(nothing)}</p>
    );
  }
  return items.map((item) => {
    const mood = taskItemMood(item);
    return (
      <button
        key={taskItemId(item)}
        type="button"
        className={styles.task}
        aria-current={item === chosen}
        data-mood={mood}
        onClick={() => onChoose(taskItemId(item))}
      >
        <span aria-hidden>
          <Mascot character="kit" still size={40} mood={mood} level={level} />
        </span>
        <OneLine as="b" text={askedFor(taskItemTask(item))} />
        <time>{listTimeLabel(taskItemStartedAt(item), code)}</time>
        <OneLine as="small" text={secondLine(item, t)} />
        {item.follows && (
          <OneLine as="small" dir={dir} text={t('After “{task}”', { task: askedFor(item.follows) })} />
        )}
      </button>
    );
  });
}
