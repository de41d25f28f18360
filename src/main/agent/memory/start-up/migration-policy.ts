// When the agent's older list of facts counts as moved. A list that is missing here may still come over from the data
// folder of the program's earlier name, and one that cannot be read may be readable next time.

export type LoadState = 'absent' | 'read' | 'unreadable';

export interface MigrationDecision {
  recordDone: boolean;
  /** For the log. */
  because: string;
}

/** `elsewhere`: the older folder holds an agent.json. */
export function decideMigration(state: LoadState, elsewhere: boolean): MigrationDecision {
  if (state === 'read') return { recordDone: true, because: 'agent.json was read' };
  if (state === 'unreadable') {
    return {
      recordDone: false,
      because: 'agent.json exists but could not be read — will try again next launch',
    };
  }
  return elsewhere
    ? {
        recordDone: false,
        because: 'no agent.json here yet, but the old folder still has one — will try again next launch',
      }
    : { recordDone: true, because: 'no agent.json anywhere, so there is nothing to migrate' };
}
