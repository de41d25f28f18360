// The runs on the agent's desk, followed only while somebody looks.
import { useEffect, useState } from 'react';
import type { AgentDesk, AgentRun } from '../../../../shared/agent/run.ts';
import { dorvane } from '../../../kit/bridge.ts';

const NONE: readonly AgentRun[] = [];

export function useAgentRuns(enabled: boolean): readonly AgentRun[] {
  const [runs, setRuns] = useState(NONE);
  useEffect(() => {
    if (!enabled) return;
    const take = (desk: AgentDesk) => setRuns(desk.runs);
    const stop = dorvane.agent.onDesk(take);
    dorvane.agent.desk().then(take, () => {});
    return stop;
  }, [enabled]);
  return enabled ? runs : NONE;
}
