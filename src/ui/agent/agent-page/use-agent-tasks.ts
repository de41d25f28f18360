// Follows the desk and the stored runs, and keeps which run is chosen.
import { useEffect, useRef, useState } from 'react';
import { lastWords } from '../../../shared/agent/answered-task.ts';
import type { RunRow } from '../../../shared/agent/run-row.ts';
import type { AgentDesk } from '../../../shared/agent/run.ts';
import { dorvane } from '../../kit/bridge.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { onRunStored } from './stored-runs.ts';
import { liveViewOf, taskItemId, type AgentTaskItem, type TaskSources } from './task-items.ts';

/** A run's start may be taken a moment before the page's own time. */
const START_MARGIN_MS = 2000;
const NO_RUNS: RunRow[] = [];

export function useAgentTasks() {
  const desk = useBridgeData(() => dorvane.agent.desk(), { follow: dorvane.agent.onDesk });
  const { data: stored = NO_RUNS } = useBridgeData(() => dorvane.agent.runs(), { reloadOn: onRunStored });
  const [chosenId, choose] = useState<string>();
  const awaitedTask = useRef<{ words: string; at: number }>(undefined);

  useEffect(
    () =>
      dorvane.agent.onDesk(({ runs }: AgentDesk) => {
        const awaited = awaitedTask.current;
        const started =
          awaited &&
          runs.find(
            ({ task, startedAt }) =>
              lastWords(task).trim() === awaited.words && startedAt >= awaited.at - START_MARGIN_MS,
          );
        if (!started) return;
        awaitedTask.current = undefined;
        choose(started.id);
      }),
    [],
  );

  /** The run that begins with these words, or with this answer, is chosen as soon as it shows on the desk. */
  function awaitTask(task: string | undefined): void {
    awaitedTask.current = task === undefined ? undefined : { words: lastWords(task).trim(), at: Date.now() };
  }

  const sources: TaskSources = { live: desk.data?.runs ?? [], stored };
  return { sources, chosenId, choose, awaitTask };
}

/** The names of the files that a task made. */
export function useMadeFiles(item: AgentTaskItem | undefined): string[] {
  const runId = item && taskItemId(item);
  const { data } = useBridgeData(
    async () => ({ runId, names: runId ? await dorvane.agent.made(runId) : [] }),
    {
      key: `${runId} ${liveViewOf(item)?.made?.length}`,
    },
  );
  return data && data.runId === runId ? data.names : [];
}
