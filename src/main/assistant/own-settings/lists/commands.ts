// The agent's work on the user's voice commands.
import { fillPlaceholders, said } from '../../../../shared/language/said.ts';
import type { VoiceShortcut } from '../../../../shared/commands/voice-shortcuts.ts';
import { counted, quotedList } from '../../../../shared/text/strings.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { runVoiceCommand } from '../../commands/shortcuts/service.ts';
import {
  addVoiceShortcut,
  deleteVoiceShortcut,
  editVoiceShortcut,
  listVoiceShortcuts,
  noteAgreed,
  restoreVoiceShortcut,
} from '../../commands/shortcuts/store.ts';
import { stepsText } from '../../commands/shortcuts/unseen.ts';
import { badArguments, type ListRequest, remember, REMOVES } from './list-tool.ts';
import { enabledBy, firstPhrase, meantBy, refusedWhereHeld } from './phrases.ts';

function line(command: VoiceShortcut): string {
  return `${quotedList(command.phrases, ' / ')} → ${stepsText(command)}${command.enabled ? '' : ' (off)'}`;
}

const undone = (command: VoiceShortcut) =>
  `Undone: the voice command "${firstPhrase(command)}" is as it was.`;

function addCommand({ args, context }: ListRequest): ToolResult {
  const saved = addVoiceShortcut({ phrases: args.phrases, steps: args.steps, enabled: true }, 'agent');
  if (!saved.ok) return badArguments(saved.error);
  const { shortcut } = saved;
  return remember(
    { list: 'shortcuts', op: 'added', item: shortcut },
    `Made a voice command: say "${firstPhrase(shortcut)}" and it runs ${counted(shortcut.steps.length, 'step')} instantly.`,
    context,
    () => {
      deleteVoiceShortcut(shortcut.id);
      return undone(shortcut);
    },
  );
}

function editCommand(command: VoiceShortcut, request: ListRequest): ToolResult {
  const { args, context } = request;
  const draft = {
    phrases: args.phrases ?? command.phrases,
    steps: args.steps ?? command.steps,
    enabled: enabledBy(request, command.enabled),
  };
  const saved = editVoiceShortcut(command.id, draft, 'agent');
  if (!saved.ok) return badArguments(saved.error);
  const { shortcut, previous } = saved;
  return remember(
    { list: 'shortcuts', op: 'edited', item: shortcut, previous },
    `Changed the voice shortcut "${firstPhrase(shortcut)}".`,
    context,
    () => {
      restoreVoiceShortcut(previous);
      return undone(shortcut);
    },
  );
}

function removeCommand({ id }: VoiceShortcut, { context }: ListRequest): ToolResult {
  const removed = deleteVoiceShortcut(id);
  if (!removed) return failed('that shortcut was already gone.');
  return remember(
    { list: 'shortcuts', op: 'removed', item: removed },
    `Deleted the voice shortcut "${firstPhrase(removed)}".`,
    context,
    () => {
      restoreVoiceShortcut(removed);
      return undone(removed);
    },
  );
}

/** A page may have had an earlier run write it. */
async function mayRun(command: VoiceShortcut, { context }: ListRequest): Promise<boolean> {
  if (!command.unseen) return true;
  const question = {
    title: said('Run the new voice command "{name}"?', { name: firstPhrase(command) }),
    detail: stepsText(command),
    confirmLabel: 'Run',
  };
  const agreed = (await context.confirm?.(question)) ?? false;
  if (agreed) noteAgreed(command.id);
  return agreed;
}

async function runCommand(command: VoiceShortcut, request: ListRequest): Promise<ToolResult> {
  const name = firstPhrase(command);
  if (!(await mayRun(command, request)))
    return failed({
      code: 'DECLINED',
      message: `the user did not allow the voice command "${name}" to run.`,
    });
  const { ok, error } = await runVoiceCommand(command, str(request.args.text));
  return ok
    ? succeeded(`Ran the voice command "${name}".`)
    : failed(`the voice command "${name}" did not work — ${fillPlaceholders(error || 'nothing happened')}.`);
}

export async function commands(request: ListRequest): Promise<ToolResult | null> {
  const { action, context } = request;
  const stored = listVoiceShortcuts();
  if (action === 'show') return succeeded(stored.map(line).join('\n') || 'There are no voice commands yet.');
  const refused = REMOVES.includes(action)
    ? null
    : refusedWhereHeld(context.bounds, 'make, change or run a voice command');
  if (refused) return refused;
  if (action === 'add') return addCommand(request);

  const meant = meantBy(request, stored, { one: 'voice command', many: 'Commands' });
  if ('answer' in meant) return meant.answer;
  if (action === 'run') return runCommand(meant.item, request);
  if (action === 'edit') return editCommand(meant.item, request);
  return REMOVES.includes(action) ? removeCommand(meant.item, request) : null;
}
