// The common language of the safety rules: a step only looks, changes the person's own things, reaches outside,
// or is unknown. A tool brings its class when it registers; a few are reclassed by what the call holds.
import { isMcpTool } from '../../../shared/agent/safety/mcp-reach.ts';
import { phrases } from '../../../shared/agent/safety/phrases.ts';
import { factsOf } from '../../../shared/agent/tool-facts.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { recipientsOf, type Step, textsIn } from './recipients.ts';
import { shellCallReadsOnly } from './shell/command.ts';

export type ActionClass = 'read' | 'write' | 'outward' | 'unknown';

const NAMES_OUTWARD = phrases([
  'send|e-?mail|reply|forward|publish|post|submit|tweet|share|message|dm|invite|deploy|pay|buy|order|checkout|subscribe|transfer',
]);

const ACTION_CLASSES = new Map<string, ActionClass>();

/** Replaces an earlier class of that name. `registerTools` calls this for a family; MCP servers call it directly. */
export function registerActionClass(name: string, actionClass: ActionClass): Unsubscribe {
  ACTION_CLASSES.set(name, actionClass);
  return () => {
    if (ACTION_CLASSES.get(name) === actionClass) ACTION_CLASSES.delete(name);
  };
}

export function classifyAction({ tool: written, args = {} }: Step): ActionClass {
  const tool = written.trim();
  const actionClass = ACTION_CLASSES.get(tool);
  if (!actionClass) return isMcpTool(tool) ? 'outward' : 'unknown';
  if (tool === 'shell.run' && shellCallReadsOnly(args)) return 'read';
  const { sends, asks } = factsOf(tool) ?? {};
  if (actionClass === 'read' && (typeof asks === 'function' ? asks(args) : asks)) return 'write';
  const maySend = actionClass === 'write' && (sends === 'types' || sends === 'presses');
  const reachesOut =
    maySend && (NAMES_OUTWARD.test(textsIn(args).join(' ')) || recipientsOf({ tool, args }).length > 0);
  return reachesOut ? 'outward' : actionClass;
}
