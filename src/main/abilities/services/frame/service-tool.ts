// Makes the record of a service's tool. Each of its actions is a function of its own.
import { inService, type StepWords } from '../../../../shared/agent/step-words.ts';
import type { MessageSends, ToolFacts, VerifierRow } from '../../../../shared/agent/tool-facts.ts';
import { asTrimmed, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { isGoogleProduct, type ServiceId } from '../../../../shared/connections/catalogue.ts';
import { ONLY_READS, verifiedBy } from '../../../agent/reasoning/goal/coverage.ts';
import type { Tool, ToolResult } from '../../../agent/tools/tool.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { actionOf } from '../../connections/services/arguments.ts';
import { CallArguments } from './call-arguments.ts';
import { need, untilStopped } from './outcomes.ts';
import { Service } from './service.ts';

interface ToolParts<Name extends string, Way> {
  name: string;
  /** Of its description. */
  version?: number;
  args: string;
  step: StepWords;
  sensitive?: boolean;
  sends?: MessageSends;
  paths?: ToolFacts['paths'];
  /** Left out, what it writes is read back from the service. */
  verifier?: VerifierRow;
  /** The argument that names the action. */
  choice?: 'action' | 'what';
  /** The actions that only read. */
  reads: readonly NoInfer<Name>[];
  /** The actions that change something and yet never ask, as it reaches nobody else. Any other asks. */
  quiet?: readonly NoInfer<Name>[];
  actions: Readonly<Record<Name, (args: CallArguments, way: Way) => Promise<ToolResult>>>;
}

/** `open` gives the actions their way to the service, or ends the tool where there is none. */
export function actionTool<Name extends string, Way>(
  { name, version = 1, args, choice = 'action', actions, reads, quiet = [], ...parts }: ToolParts<Name, Way>,
  app: string,
  open: (signal: AbortSignal) => Way,
): Tool {
  const names = Object.keys(actions).filter((key): key is Name => Object.hasOwn(actions, key));
  const isReader = names.every((key) => reads.includes(key));
  const isAmong = (listed: readonly string[]) => (given: UnknownRecord) =>
    listed.includes(asTrimmed(given[choice]).toLowerCase());
  return {
    name,
    summary: serverPrompt(`tool.${name}`, version),
    args,
    step: parts.step,
    ...(!isReader && { words: 'written' }),
    sensitive: parts.sensitive ?? true,
    actionClass: isReader ? 'read' : 'outward',
    verifier:
      parts.verifier ?? (isReader ? ONLY_READS : verifiedBy('what it wrote is read back from the service')),
    lane: 'quiet',
    paths: parts.paths ?? 'none',
    lock: 'none',
    app,
    sends: parts.sends ?? 'none',
    integration: true,
    looks: isAmong(reads),
    asks: (given) => !isAmong([...reads, ...quiet])(given),
    run: (given, { signal }) =>
      untilStopped(async () => {
        const action = need(actionOf(name, given, names, choice));
        return actions[action](new CallArguments(name, choice, given), open(signal));
      }),
  };
}

export type Action = (args: CallArguments, service: Service) => Promise<ToolResult>;

/** For a service that the product API calls with the user's grant. */
export function serviceTool<Name extends string>({
  service,
  ...parts
}: Omit<ToolParts<Name, Service>, 'step'> & { service: ServiceId }): Tool {
  const app = isGoogleProduct(service) ? 'google' : service;
  return actionTool({ ...parts, step: inService(service) }, app, (signal) => new Service(service, signal));
}
