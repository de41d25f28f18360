// The agent's tools for apps that can be asked for operations of their own.
import { quoting } from '../../../../shared/agent/step-words.ts';
import { asRecord, asString, asTrimmed, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { ONLY_READS } from '../../../agent/reasoning/goal/coverage.ts';
import { verifiedBy } from '../../../agent/tools/checked.ts';
import { fail, failed, succeeded } from '../../../agent/tools/failure.ts';
import type { CheckedResult, FailedResult, Tool, ToolResult } from '../../../agent/tools/tool.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { getForegroundWindow } from '../../../core/win32/focus.ts';
import { browserCommand } from '../../browser/bridge/commands.ts';
import { isBrowserConnected } from '../../browser/bridge/helpers-present.ts';
import { BROWSES } from '../../browser/tools/page-command.ts';
import { allowTool } from './allow-tool.ts';
import { isAllowed, permitted, wasAdded } from './grants.ts';
import type { AppIntegration, AppState } from './integration.ts';
import { checkProof, type OperationPlan, planOperation } from './planning.ts';
import { capabilityLines, integrationById, integrationFor, integrations, operationFor } from './registry.ts';
import { describeState, readAppState, stateInAnswer } from './state.ts';

/** What the person has in front of them. */
interface InFront {
  integration: AppIntegration | undefined;
  state: AppState;
  /** Where it was looked for. */
  where: string;
  /** The tab that the integration works in; null when it was found by its program, which nothing can ask. */
  url: string | null;
  /** The program of the window in front. */
  app: string | undefined;
}

async function appInFront(): Promise<InFront> {
  const app = (await getForegroundWindow().catch(() => null))?.process;
  if (isBrowserConnected()) {
    const { ok, result } = await browserCommand('app.state');
    const { integration: id, state, url } = asRecord(result);
    const integration = ok ? integrationById(asString(id)) : undefined;
    if (integration) {
      return { integration, state: readAppState(state), where: 'the open tab', url: asString(url), app };
    }
  }
  return {
    integration: integrationFor(app),
    state: {},
    where: app ? `${app} and the open tab` : 'the open tab',
    url: null,
    app,
  };
}

async function describeApp(): Promise<ToolResult> {
  const { integration, state, where } = await appInFront();
  if (!integration) {
    return succeeded(
      `No integration for what is in front of the user (looked at ${where}). Use the page and desktop tools instead.`,
    );
  }
  const { title, id, version } = integration;
  const lines = [
    `${title} (${id} v${version})`,
    `state: ${describeState(state)}`,
    'it can be asked:',
    ...capabilityLines(integration).map((line) => `  ${line}`),
    'call with app.do, e.g. { "operation": "makeMove", "args": { "move": "e4" } }',
  ];
  return succeeded(lines.join('\n'));
}

/** An operation that can be run now. */
interface Ready {
  integration: AppIntegration;
  plan: OperationPlan;
  state: AppState;
}

/** Where the app cannot be asked. What nothing can undo has no steps. */
function stepsByHand({ id }: AppIntegration, { operation, args }: OperationPlan): string {
  const { name, proves, fallback } = operation;
  const steps = fallback(args).map(({ label, kind }) => `- ${label || kind}`);
  if (steps.length === 0) return `${name} has no keyboard equivalent, and ${id} is not connected`;
  const why = `${id} is not connected, so this goes through the keyboard — slower, and only ${proves.key} will prove it`;
  return [`${why}. Do it with the ordinary tools instead:`, ...steps].join('\n');
}

/** Or why not. */
async function prepare(given: UnknownRecord): Promise<Ready | FailedResult> {
  const name = asTrimmed(given.operation);
  if (!name) return failed('give an operation name. Call app.state first to see what this one takes.');
  const { integration, state, where, url, app } = await appInFront();
  if (!integration)
    return failed(`there is no integration for what is in front of the user (looked at ${where}).`);
  const planned = planOperation(integration, name, asRecord(given.args));
  if (!planned.ok) return failed(fail('BAD_ARGS', planned.refused));
  const refusal = permitted(integration, { url, app });
  if (refusal) {
    const hint = `Ask the person with app.allow { "app": "${integration.id}" }.`;
    return failed(fail('NOT_ALLOWED', refusal, isAllowed(integration.id) ? undefined : hint));
  }
  const { plan } = planned;
  return url === null ? failed(stepsByHand(integration, plan)) : { integration, plan, state };
}

async function doOperation(given: UnknownRecord): Promise<CheckedResult> {
  const ready = await prepare(given);
  if ('ok' in ready) return ready;
  const { id, version } = ready.integration;
  const { operation, args } = ready.plan;
  const { name, proves } = operation;
  const asked = { integration: id, version, operation: name, args };
  const { ok, error, result } = await browserCommand('app.operation', asked);
  if (!ok) return failed(error || `${id} would not run ${name}`);
  const after = stateInAnswer(result) ?? (await appInFront()).state;
  const { proved, why } = checkProof(proves, args, ready.state, after);
  if (!proved) return failed(fail('UNPROVEN', `${name} was accepted but ${why}.`));
  const state = describeState(after);
  return { ...succeeded(`${why}. (${state})`), readBack: { claim: why, detail: state } };
}

/** Which app is in front is not known yet, so the name alone decides. */
function cannotBeUndone({ operation }: UnknownRecord, among = integrations()): boolean {
  return among.some((integration) => {
    const found = operationFor(integration, asTrimmed(operation));
    return found?.risk === 'irreversible';
  });
}

/** Of those that the person has allowed with the promise of a question each time. */
const breaksPromise = (args: UnknownRecord) =>
  cannotBeUndone(
    args,
    integrations().filter(({ id }) => wasAdded(id)),
  );

export const appToolSpecs: readonly Tool[] = [
  {
    name: 'app.state',
    summary: serverPrompt('tool.app.state', 1),
    args: '{}',
    step: 'see what this app can do',
    counts: null,
    needs: 'ui-automation',
    actionClass: 'read',
    verifier: ONLY_READS,
    lane: 'quiet-browser',
    paths: 'none',
    ...BROWSES,
    run: describeApp,
  },
  {
    name: 'app.do',
    summary: serverPrompt('tool.app.do', 1),
    args: '{ "operation": "makeMove", "args": { "move": "e4" } }',
    step: quoting('have the app do "{name}"', 'ask the app', 'operation'),
    needs: 'ui-automation',
    actionClass: 'write',
    asks: (args) => cannotBeUndone(args),
    asksAlways: breaksPromise,
    refuses: async (args) => {
      const ready = await prepare(args);
      return 'ok' in ready ? ready.text : null;
    },
    lane: 'browser',
    paths: 'none',
    ...BROWSES,
    ...verifiedBy("the app's own state is read back", doOperation),
  },
  allowTool,
];
