// A saved voice command.
import { typesIntoWindow } from '../../../../shared/commands/action-plan.ts';
import type { VoiceCommandDraft, VoiceShortcut } from '../../../../shared/commands/voice-shortcuts.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { SavedRow } from '../saved-row.tsx';
import styles from '../voice-shortcuts.module.css';
import { StepIcon } from './step-icon.tsx';
import { stepSummary, type StepSurroundings } from './steps.ts';

interface VoiceCommandRowProps {
  command: VoiceShortcut;
  surroundings: StepSurroundings;
  onEdit: (draft: VoiceCommandDraft) => void;
  onChange: (commands: VoiceShortcut[]) => void;
}

export function VoiceCommandRow({ command, surroundings, onEdit, onChange }: VoiceCommandRowProps) {
  const t = useTranslate();
  const { id, phrases, steps, enabled } = command;
  const types = steps.some(typesIntoWindow);
  return (
    <SavedRow
      item={command}
      summary={steps.map((step, index) => (
        <span key={index} className={styles.fact}>
          <StepIcon kind={step.kind} size={14} />
          <bdi>{stepSummary(step, surroundings, t)}</bdi>
        </span>
      ))}
      trial={{
        run: (tail) => dorvane.voiceShortcuts.test(id, { tail }),
        note: types
          ? t('Try it hides this window first, so keys and text go to the window behind it.')
          : undefined,
        alwaysNote: types,
        succeeded: t('Done.'),
        failed: (reason) => t('It did not run: {reason}.', { reason }),
      }}
      onToggle={async () =>
        onChange((await dorvane.voiceShortcuts.edit(id, { phrases, steps, enabled: !enabled })).shortcuts)
      }
      onEdit={() => onEdit({ phrases, steps, enabled })}
      onDelete={async () => onChange(await dorvane.voiceShortcuts.delete(id))}
      onUndone={async () => onChange(await dorvane.voiceShortcuts.list())}
    />
  );
}
