// Makes the record of a service's tool. Each of its actions is a function of its own.
import { inService, type StepWords } from '../../../../shared/agent/step-words.ts';
import type { ProofKind } from '../../../../shared/agent/proof.ts';
import type { MessageSends, ToolFacts, UnverifiedRow } from '../../../../shared/agent/tool-facts.ts';
import { asTrimmed, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { isGoogleProduct, type ServiceId } from '../../../../shared/connections/catalogue.ts';
import { ONLY_READS } from '../../../agent/reasoning/goal/coverage.ts';
import { showingWhatItFound, verifiedBy } from '../../../agent/tools/checked.ts';
import type { CheckedResult, Tool, ToolResult } from '../../../agent/tools/tool.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { actionOf } from '../../connections/services/arguments.ts';
import { CallArguments } from './call-arguments.ts';
import { need, untilStopped } from './outcomes.ts';
import { NoService, Service } from './service.ts';

type Run<Way, Result extends ToolResult> = (args: CallArguments, way: Way) => Promise<Result>;

interface ToolParts<Name extends string, Reads extends Name, Way> {
  name: string;
  /** Of its description. */
  version?: number;
  args: string;
  step: StepWords;
  sends?: MessageSends;
  paths?: ToolFacts['paths'];
  /** How it finds what it wrote, where it does, and what that is proof of. */
  verifier?: string | UnverifiedRow;
  proves?: ProofKind;
  /** The argument that names the action. */
  choice?: 'action' | 'what';
  /** The actions that only read. */
  reads: readonly Reads[];
  /** The actions that change something and yet never ask, as it reaches nobody else. Any other asks. */
  quiet?: readonly NoInfer<Name>[];
  actions: Readonly<{ [Each in Name]: Run<Way, Each extends Reads ? ToolResult : CheckedResult> }>;
}

/**
 * `open` gives the actions their way to the service, or ends the tool where there is none. `rehearse` gives them one that does
 * nothing, by which wrong arguments are found before anybody is asked about the call.
 */
export function actionTool<Name extends string, Reads extends Name, Way>(
  {
    name,
    version = 1,
    args,
    choice = 'action',
    actions,
    reads,
    quiet = [],
    verifier = 'what it wrote is read back from the service',
    proves,
    ...parts
  }: ToolParts<Name, Reads, Way>,
  app: string,
  open: (signal: AbortSignal, onlyReads: boolean) => Way,
  rehearse?: () => Way,
): Tool {
  const names = Object.keys(actions).filter((key): key is Name => Object.hasOwn(actions, key));
  const isReader = names.every((key) => reads.some((read) => read === key));
  const isAmong = (listed: readonly string[]) => (given: UnknownRecord) =>
    listed.includes(asTrimmed(given[choice]).toLowerCase());
  const looks = isAmong(reads);
  const found = isReader ? ONLY_READS : verifier;
  const call = (given: UnknownRecord, way: () => Way) =>
    untilStopped<ToolResult>(async () => {
      const action = need(actionOf(name, given, names, choice));
      return actions[action](new CallArguments(name, choice, given), way());
    });
  const run = showingWhatItFound((given, { signal }) => call(given, () => open(signal, looks(given))));
  return {
    name,
    summary: serverPrompt(`tool.${name}`, version),
    args,
    step: parts.step,
    ...(!isReader && { words: 'written' }),
    actionClass: isReader ? 'read' : 'outward',
    lane: 'quiet',
    paths: parts.paths ?? 'none',
    lock: 'none',
    app,
    sends: parts.sends ?? 'none',
    integration: true,
    looks,
    asks: (given) => !isReader && !isAmong([...reads, ...quiet])(given),
    ...(rehearse && { refuses: async (given) => (await call(given, rehearse)).error?.message ?? null }),
    ...(typeof found === 'string' ? verifiedBy(found, run, proves) : { verifier: found, run }),
  };
}

export type Action = (args: CallArguments, service: Service) => Promise<ToolResult>;

/** For a service that the product API calls with the user's grant. */
export function serviceTool<Name extends string, Reads extends Name>({
  service,
  ...parts
}: Omit<ToolParts<Name, Reads, Service>, 'step'> & { service: ServiceId }): Tool {
  const app = isGoogleProduct(service) ? 'google' : service;
  return actionTool(
    { ...parts, step: inService(service) },
    app,
    (signal, onlyReads) => new Service(service, signal, onlyReads),
    () => new NoService(service, AbortSignal.abort()),
  );
}
