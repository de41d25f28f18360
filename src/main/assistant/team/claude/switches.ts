// What the user allows outside assistants on this computer, kept in claude-access.json.
import { asRecord, asStrings } from '../../../../shared/basics/records.ts';
import { claudeTool } from '../../../../shared/team/claude-tools.ts';
import { KeptState } from '../../../core/store/kept-state.ts';

export interface AccessSwitches {
  /** Null until the user has decided. */
  enabled: boolean | null;
  allowTasks: boolean | null;
  toolsOff: string[];
}

const booleanOrNull = (value: unknown) => (typeof value === 'boolean' ? value : null);

function readSwitches(raw: unknown): AccessSwitches {
  const { enabled, allowTasks, toolsOff } = asRecord(raw);
  return {
    enabled: booleanOrNull(enabled),
    allowTasks: booleanOrNull(allowTasks),
    toolsOff: asStrings(toolsOff).filter((name) => claudeTool(name)),
  };
}

/** While the user has not decided, having let an assistant in is the decision. */
export function answering(
  { enabled }: AccessSwitches,
  { tokens, apps }: { tokens: number; apps: number },
): boolean {
  return enabled ?? tokens + apps > 0;
}

export function tasksAllowed({ allowTasks }: AccessSwitches): boolean {
  return allowTasks !== false;
}

export const accessSwitches = new KeptState<AccessSwitches>('claude-access.json', readSwitches, {
  indent: 2,
});
