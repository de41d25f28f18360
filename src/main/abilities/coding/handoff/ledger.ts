// What is known of each hand-off to a coding agent, by run. In memory only.
import { setKeepingLast } from '../../../../shared/basics/bounded-map.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { logger } from '../../../core/log/logger.ts';

const log = logger('handoff');

const MAX_RUNS = 32;
const KEPT_PER_RUN = 8;

export interface Handoff {
  /** The agent's label. */
  agent: string;
  cwd: string;
  /** Something shows that the agent got the brief. */
  received: boolean;
  /** Its job was started and goes on, whether or not anything shows yet that it got the brief. */
  started?: boolean;
  /** What shows it, or why nothing does. */
  how: string;
  sessionId?: string;
  changed: string[];
}

const byRun = new Map<string, Handoff[]>();

export function noteHandoff(runId: string | undefined, handoff: Handoff): void {
  if (!runId) return;
  const all = [...handoffsFor(runId), handoff];
  setKeepingLast(byRun, runId, all.slice(-KEPT_PER_RUN), MAX_RUNS);
  const { agent, cwd, received, how, changed } = handoff;
  const files = changed.length > 0 ? ` — ${counted(changed.length, 'file')} changed` : '';
  log.info(`${agent} in ${cwd}: ${received ? 'RECEIVED' : 'NOT PROVED'} — ${how}${files}`);
}

export function handoffsFor(runId: string | undefined): readonly Handoff[] {
  return (runId && byRun.get(runId)) || [];
}
