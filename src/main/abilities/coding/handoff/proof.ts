// Proves from what is on disk that a coding agent received a job, and words that for the model.
import { insideAny, openFolders, openIdeWindows } from './editor-windows.ts';
import { sessionDir } from './claude-files.ts';
import { findSession, type SessionMatch, type SessionSizes } from './sessions.ts';

const SHOWN_FILES = 12;

/** The window that the agent worked in. */
interface Window {
  visible: boolean;
  title: string;
}

export interface HandoffFacts {
  kind: string;
  label: string;
  cwd: string;
  prompt: string;
  /** The transcripts as they were before the agent started. */
  before: SessionSizes;
  startedAt: number;
  /** By the caller's judgement, the agent answered. */
  answered: boolean;
  terminal?: Window;
}

export interface HandoffProof {
  received: boolean;
  how: string;
  proof: SessionMatch | null;
  /** For the model. */
  line: string;
  changed: string[];
}

function sessionLines(
  label: string,
  cwd: string,
  proof: SessionMatch,
  terminal: Window | undefined,
): string[] {
  const { sessionId, fresh, bytes, changed } = proof;
  const kind = `${fresh ? 'new' : 'continued'} session, transcript +${Math.max(1, Math.round(bytes / 1024))} KB`;
  const more = changed.length > SHOWN_FILES ? ` and ${changed.length - SHOWN_FILES} more` : '';
  const files =
    changed.length > 0
      ? `Files it wrote, changed on disk since the hand-off: ${changed.slice(0, SHOWN_FILES).join(', ')}${more}.`
      : 'It changed no files on disk.';
  const where = terminal?.visible
    ? `It ran in a terminal window the user can watch, "${terminal.title}" — not in a VS Code panel.`
    : 'It ran in the background, not in an editor panel: the user could not watch it in VS Code. If they expect to, say so.';
  return [
    `PROOF: ${label} session ${sessionId} in ${cwd} holds this prompt (${kind}). ${files}`,
    `${where} The whole session is saved — \`claude --resume ${sessionId}\` in that folder opens it.`,
  ];
}

function handoffLine(
  { label, cwd, terminal }: Pick<HandoffFacts, 'label' | 'cwd' | 'terminal'>,
  proof: SessionMatch | null,
  received: boolean,
  open: readonly string[],
): string {
  const lines = proof
    ? sessionLines(label, cwd, proof, terminal)
    : [
        received
          ? `${label} answered in ${cwd}, but its session transcript was not found, so what it changed is not confirmed.`
          : `NOT PROVED: no ${label} session in ${cwd} holds this prompt. Do not tell the user ${label} started, is working, or did anything. Say it did not happen.`,
      ];
  if (open.length > 0 && !insideAny(cwd, open))
    lines.push(
      `NOTE: VS Code has ${open.join('; ')} open — not ${cwd}. If the user meant the project they have open, this was the wrong folder; say so.`,
    );
  return lines.join('\n');
}

function howProved(isClaude: boolean, proof: SessionMatch | null, answered: boolean): string {
  if (proof) return `session transcript ${proof.sessionId} holds the prompt`;
  if (answered) return 'the agent answered after exiting';
  return isClaude
    ? 'no session transcript holds the prompt and the agent did not answer'
    : 'the agent did not answer';
}

export async function proveHandoff(facts: HandoffFacts): Promise<HandoffProof> {
  const { kind, cwd, prompt, before, startedAt, answered } = facts;
  const isClaude = kind === 'claude';
  const proof = isClaude ? await findSession(sessionDir(cwd), before, prompt, startedAt) : null;
  const received = proof !== null || answered;
  const open = openFolders(await openIdeWindows().catch(() => []));
  return {
    received,
    how: howProved(isClaude, proof, answered),
    proof,
    line: handoffLine(facts, proof, received, open),
    changed: proof?.changed ?? [],
  };
}
