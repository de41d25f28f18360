// What a confirmation card lets run, as the program lists it: whatever the model says of its steps, each command, path
// and address stands there whole.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { inPlainSight, LISTED } from '../../../../shared/agent/confirm-card.ts';
import { cutWithEllipsis } from '../../../../shared/text/cut.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { describeStep, isNamedStep } from '../../reasoning/reply/step-label.ts';
import { type FileChange, factsOf } from '../../safety/tool-facts.ts';

/** A text that is no command, path or address, such as a message, is only recognised by its beginning. */
const OTHER_TEXT_CHARS = 200;
const SHOWN_WHOLE = /^(?:[a-z]:[\\/]|[\\/~]|[a-z][a-z\d+.-]*:)/i;
const COMMAND = 'command';
/** The command that checks another agent's work. */
const CHECK = 'verify';
/** How a step finds what it types into or presses, which tells the person nothing. */
const AIMS = wordSet('ref uid role selector tabId tab page submit');

const BECOMES: Record<FileChange['action'], string> = {
  write: 'save',
  move: 'move',
  delete: 'move to the Recycle Bin',
};

export function changesOf({ tool, args }: ToolCall): readonly FileChange[] {
  return factsOf(tool)?.changes?.(args) ?? [];
}

function changeLine({ action, path, to, permanent }: FileChange): string {
  const becomes = permanent ? 'delete permanently' : BECOMES[action];
  return `${becomes}: ${path}${to ? ` → ${to}` : ''}`;
}

function written(value: unknown): string {
  return typeof value === 'string' ? value.trim() : (JSON.stringify(value) ?? '');
}

/** "Send a mail with Outlook" is the action "send" in other words. */
function saysAction({ tool, args }: ToolCall, said: string): boolean {
  return isNamedStep(tool) && describeStep({ tool, args: { ...args, action: undefined } }) !== said;
}

/** All that `said` leaves out. */
function argumentLines(step: ToolCall, said: string): string[] {
  const { tool, args } = step;
  const { label, ...given } = args;
  const { pressed, sends } = factsOf(tool) ?? {};
  const aims = sends === 'types' || sends === 'presses' ? AIMS : null;
  const named = pressed ? { ...given, presses: label } : args;
  return Object.entries(named).flatMap(([name, value]) => {
    const text = written(value);
    if (!text || aims?.has(name) || said.endsWith(text) || said.includes(`"${text}"`)) return [];
    if (name === 'action' && saysAction(step, said)) return [];
    const shownWhole = typeof value === 'object' || name === CHECK || SHOWN_WHOLE.test(text);
    return `${name}: ${shownWhole ? text : cutWithEllipsis(text, OTHER_TEXT_CHARS)}`;
  });
}

/** What follows the first line of a value is set in, so that it cannot pass for another entry. */
function setIn(line: string): string {
  return inPlainSight(line).replaceAll('\n', '\n      ');
}

function entryOf(step: ToolCall): string {
  const { tool, args } = step;
  const changes = changesOf(step).map(changeLine);
  // A file tool's changes say all that its arguments do.
  if (changes.length > 0 && !(COMMAND in args)) return changes.map((line) => `• ${setIn(line)}`).join('\n');
  const named = isNamedStep(tool) ? describeStep(step) : tool;
  const lead = COMMAND in args ? `run: ${written(args.command)}` : named;
  const lines = [...argumentLines(step, lead), ...changes].map((line) => `   ${setIn(line)}`);
  return [`• ${setIn(lead)}`, ...lines].join('\n');
}

/** Empty for no steps. */
export function cardList(steps: readonly ToolCall[]): string {
  return steps.length > 0 ? `${LISTED}\n\n${steps.map(entryOf).join('\n')}` : '';
}
