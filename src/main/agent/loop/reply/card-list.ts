// What a confirmation card lets run, as the program lists it: whatever the model says of its steps, each command, path
// and address stands there whole.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { LISTED } from '../../../../shared/agent/confirm-card.ts';
import { cutWithEllipsis } from '../../../../shared/text/cut.ts';
import { describeStep, isNamedStep } from '../../reasoning/reply/step-label.ts';
import { type FileChange, factsOf } from '../../safety/tool-facts.ts';

/** A text that is no command, path or address, such as a message, is only recognised by its beginning. */
const OTHER_TEXT_CHARS = 200;
const SHOWN_WHOLE = /^(?:[a-z]:[\\/]|[\\/~]|[a-z][a-z\d+.-]*:)/i;
const COMMAND = 'command';
/** The command that checks another agent's work. */
const CHECK = 'verify';
/** What another agent is told. It says more than the step's own words. */
const BRIEFS = ['brief', 'prompt'];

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

function argumentLines(args: ToolCall['args'], listsAll: boolean): string[] {
  return Object.entries(args).flatMap(([name, value]) => {
    const text = written(value);
    const shownWhole = typeof value === 'object' || name === CHECK || SHOWN_WHOLE.test(text);
    if (!text || !(shownWhole || listsAll || BRIEFS.includes(name))) return [];
    return `${name}: ${shownWhole ? text : cutWithEllipsis(text, OTHER_TEXT_CHARS)}`;
  });
}

function entryOf(step: ToolCall): string {
  const { tool, args } = step;
  const changes = changesOf(step).map(changeLine);
  // A file tool's changes say all that its arguments do.
  if (changes.length > 0 && !(COMMAND in args)) return changes.map((line) => `• ${line}`).join('\n');
  const named = isNamedStep(tool);
  const { command, ...others } = args;
  const lead = COMMAND in args ? `run: ${written(command)}` : named ? describeStep(step) : tool;
  return [`• ${lead}`, ...[...argumentLines(others, !named), ...changes].map((line) => `   ${line}`)].join(
    '\n',
  );
}

/** Empty for no steps. */
export function cardList(steps: readonly ToolCall[]): string {
  return steps.length > 0 ? `${LISTED}\n\n${steps.map(entryOf).join('\n')}` : '';
}
