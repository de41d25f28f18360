// A voice command that the agent wrote may come from a page that misled it. Until the user has agreed to it once, it is
// shown before it runs, whoever starts it.
import { toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import type { VoiceShortcut } from '../../../../shared/commands/voice-shortcuts.ts';
import { platform } from '../../../../platform/current.ts';
import { wordedBy } from '../../../core/store/interface-words.ts';
import { shortcutLabel } from './phrases.ts';
import { noteAgreed } from './store.ts';

const inWords = wordedBy({
  'Run the new voice command “{name}”?': 'تشغيل الأمر الصوتي الجديد «{name}»؟',
  'The agent made this command. It will do this: {steps}': 'أعدّ الوكيل هذا الأمر. وهذا ما سيفعله: {steps}',
  Run: 'تشغيل',
  'Not now': 'ليس الآن',
});

export function stepsText({ steps }: VoiceShortcut): string {
  return steps
    .map((step) => {
      const { kind, target, args, combo, text, tool }: UnknownRecord = { ...step };
      return [kind, target, args, combo, text, tool].map(toText).filter(Boolean).join(' ');
    })
    .join(' → ');
}

/** For a command whose phrase was said. True when the user has seen what it does. */
export async function agreedTo(command: VoiceShortcut): Promise<boolean> {
  if (!command.unseen) return true;
  const chosen = await platform().dialogs.message({
    type: 'question',
    title: 'Dorvane',
    message: inWords('Run the new voice command “{name}”?', { name: shortcutLabel(command) }),
    detail: inWords('The agent made this command. It will do this: {steps}', { steps: stepsText(command) }),
    buttons: [inWords('Run'), inWords('Not now')],
    defaultId: 1,
    cancelId: 1,
  });
  if (chosen === 0) noteAgreed(command.id);
  return chosen === 0;
}
