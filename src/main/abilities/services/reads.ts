// Which calls of the services' tools only read. The run loop starts several of those at once.
import { asTrimmed, isOneOf, type UnknownRecord } from '../../../shared/basics/records.ts';
import { risky } from '../../agent/tools/guards.ts';
import { isIntegrationTool } from '../../agent/tools/registry.ts';

/** These change something without asking, because it reaches nobody else. */
const QUIET_WRITES: Readonly<Record<string, readonly string[]>> = {
  'gmail.messages': ['draft'],
  'google.meet': ['create'],
  'telegram.me': ['send', 'inbox'],
};

export function onlyLooks(tool: string, args: UnknownRecord): boolean {
  if (!isIntegrationTool(tool) || risky(tool, args)) return false;
  return !isOneOf(asTrimmed(args.action).toLowerCase(), QUIET_WRITES[tool] ?? []);
}
