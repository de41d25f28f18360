// Which files may go to the Recycle Bin without a card: what the run itself has made.
import { statSync } from 'node:fs';
import { type FileChange, factsOf } from '../../../shared/agent/tool-facts.ts';
import { orElse } from '../../../shared/basics/attempt.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import type { RunSession } from './session.ts';
import { wroteBy } from './standing.ts';

/** Not a file that was there before and was written anew. */
function madeIt(run: RunSession, path: string): boolean {
  return wroteBy(run)(path) && orElse(() => statSync(path).birthtimeMs, 0) >= run.startedAt;
}

export const mayBin =
  (run: RunSession) =>
  ({ action, path, permanent }: FileChange): boolean =>
    action === 'delete' && !permanent && madeIt(run, path);

/** Whether a step does nothing else. */
export function onlyBins(run: RunSession, tool: string, args: UnknownRecord): boolean {
  const changes = factsOf(tool)?.changes?.(args) ?? [];
  return changes.length > 0 && changes.every(mayBin(run));
}
