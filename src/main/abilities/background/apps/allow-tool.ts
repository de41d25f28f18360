// Has the person allow an integration that they have added as a file. The card says all that the file asks for.
import type { StepPhrase, StepText } from '../../../../shared/agent/step-texts.ts';
import type { Settled } from '../../../../shared/agent/tool-facts.ts';
import { toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { unverified } from '../../../agent/reasoning/goal/coverage.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import { KEEPS_TO_ITSELF, type Tool, type ToolResult } from '../../../agent/tools/tool.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { allowIntegration, isAllowed } from './grants.ts';
import type { AppIntegration, Risk } from './integration.ts';
import { integrationById } from './registry.ts';

const NOTHING_TO_ALLOW =
  'no app integration of this name waits to be allowed. Call app.state to see what is there.';

function waiting({ app }: UnknownRecord): AppIntegration | undefined {
  const integration = integrationById(toText(app));
  return integration && !isAllowed(integration.id) ? integration : undefined;
}

/** What the file asks for, by the sentence that tells it. */
const ASKED = {
  places: 'it works in {list}, and can do only what stands here',
  final: 'it can do what nothing can undo, and asks you each time: {list}',
  changes: 'it can change what you can put back: {list}',
  looks: 'it can look, and change nothing: {list}',
} satisfies Record<string, StepText>;

async function settle(args: UnknownRecord): Promise<Settled> {
  const integration = waiting(args);
  if (!integration) return { refusal: NOTHING_TO_ALLOW };
  const { hosts = [], processes, operations } = integration;
  const summaries = (wanted: Risk) =>
    operations
      .filter(({ risk }) => risk === wanted)
      .map(({ summary }) => summary)
      .join('; ');
  const fills: Record<keyof typeof ASKED, string> = {
    places: [...hosts, ...processes].join(', '),
    final: summaries('irreversible'),
    changes: summaries('reversible'),
    looks: summaries('safe'),
  };
  return { fills };
}

function inPlainWords(args: UnknownRecord): Record<string, StepPhrase | null> {
  const told = Object.entries(ASKED).map(([name, text]) => {
    const list = toText(args[name]);
    return [name, list ? { text, values: { list } } : null] as const;
  });
  return Object.fromEntries(told);
}

async function allow(args: UnknownRecord): Promise<ToolResult> {
  const integration = waiting(args);
  if (!integration) return failed(NOTHING_TO_ALLOW);
  allowIntegration(integration.id);
  return succeeded(`${integration.title} may be used now, until its file changes.`);
}

export const allowTool: Tool = {
  name: 'app.allow',
  summary: serverPrompt('tool.app.allow', 1),
  args: '{ "app": "lamp" }',
  step: 'let Dorvane work in an app as a file that you added describes',
  counts: null,
  needs: 'ui-automation',
  actionClass: 'write',
  verifier: unverified('it only changes what the agent may do'),
  lane: 'quiet',
  // What refuses to work names it.
  listed: () => false,
  paths: 'none',
  asks: true,
  loosens: () => 'let Dorvane work in an app as a file that you added describes',
  settles: settle,
  inPlainWords,
  ...KEEPS_TO_ITSELF,
  run: allow,
};
