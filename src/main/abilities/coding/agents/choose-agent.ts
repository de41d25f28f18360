// Decides which installed coding agent takes a piece of work.
import { codingChoice } from '../../../agent/tools/prompt/tool-choices.ts';
import { loadChoices } from '../../../agent/tools/prompt/stored-choices.ts';
import { agentLabel, CODING_TOOLS, pickCodingAgent } from '../catalogue/coding-tools.ts';
import { detectCodingTools, type DetectedTool } from '../catalogue/detect.ts';
import { freshenCodingTool } from '../catalogue/updates.ts';
import { preferredCodingAgent } from '../jobs/terminal-settings.ts';
import { agentNamed } from './agent-names.ts';
import { agentState, describeAgentState } from './agent-state.ts';

export interface ChosenAgent {
  ok: true;
  kind: string;
  label: string;
  /** Its program. */
  exe: string;
  /** May be empty. */
  version: string;
  /** For the model; may be empty. */
  note: string;
}

/** A failure's text is for the model, and carries its code. */
export type AgentChoice = ChosenAgent | { ok: false; text: string };

function noAgent(why: string) {
  return { ok: false as const, text: `FAILED [NO_CODING_AGENT]: ${why}` };
}

/** The person's standing choice, unless it is Quillet, which is no agent. */
function standingAgent(): string | null {
  const choice = codingChoice(loadChoices());
  return choice && choice !== 'quillet' ? agentNamed(choice) : null;
}

function stateLine({ id, label }: DetectedTool): string {
  return describeAgentState(label, agentState(id));
}

function insteadNote(wanted: string | null, chosen: DetectedTool, agents: readonly DetectedTool[]): string {
  if (!wanted || wanted === chosen.id) return '';
  const installed = agents.find(({ id }) => id === wanted);
  const why = installed ? stateLine(installed) : `${agentLabel(wanted)} is not installed`;
  return `${why}; used ${chosen.label} instead`;
}

export async function installedCodingAgents(): Promise<DetectedTool[]> {
  return (await detectCodingTools()).filter(({ kind }) => kind === 'agent');
}

/** The agent that `chooseAgent` would take, as it is. */
export async function pickAgent(
  named: string,
): Promise<{ ok: true; chosen: DetectedTool; instead: string } | { ok: false; text: string }> {
  const agents = await installedCodingAgents().catch(() => []);
  if (agents.length === 0) {
    const known = CODING_TOOLS.filter(({ kind }) => kind === 'agent').map(({ label }) => label);
    return noAgent(
      `no coding agent is installed on this computer (looked for ${known.join(', ')}). Do not tell the user one is working.`,
    );
  }
  const wanted = agentNamed(named) ?? standingAgent();
  const setting = preferredCodingAgent();
  if (!wanted && setting === 'none') {
    return noAgent(
      'the person has not chosen a coding agent to hand code to (Settings → Agent → Coding agent: None). Do not hand this to any coding tool unless they name one in the request.',
    );
  }

  const preferred = agents.some(({ id }) => id === wanted) ? wanted : null;
  const picked = pickCodingAgent(agents, preferred ?? setting, (id) => agentState(id).ok);
  const chosen = agents.find(({ id }) => id === picked);
  if (!chosen || !agentState(chosen.id).ok) {
    const states = agents.map(stateLine).join('; ');
    const text = `FAILED [AGENT_UNAVAILABLE]: ${states}. Tell the user which one needs them; do not retry.`;
    return { ok: false, text };
  }
  return { ok: true, chosen, instead: insteadNote(wanted, chosen, agents) };
}

/** `named` is whatever the request calls it, and may be empty. The chosen agent is first brought up to date. */
export async function chooseAgent(named: string): Promise<AgentChoice> {
  const picked = await pickAgent(named);
  if (!picked.ok) return picked;
  const { id: kind, label, path: exe, version } = picked.chosen;
  const update = await freshenCodingTool(kind, exe);
  const notes = [picked.instead, update.state === 'skipped' ? '' : update.line];
  return { ok: true, kind, label, exe, version, note: notes.filter(Boolean).join('; ') };
}
