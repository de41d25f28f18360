// Makes or changes a voice command.
import type { VoiceCommandDraft, VoiceShortcut } from '../../../../shared/commands/voice-shortcuts.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { useWhatWorks } from '../../../kit/data/what-works.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { type Editing, useDraftForm } from '../editing.ts';
import { EditorCard } from '../editor-card.tsx';
import { StepBuilder } from './step-builder.tsx';
import { type StepSurroundings, voiceCommandExamples } from './steps.ts';
import { useOpensApps } from './use-opens-apps.ts';

interface VoiceCommandEditorProps {
  editing: Editing<VoiceCommandDraft>;
  surroundings: StepSurroundings;
  onSaved: (commands: VoiceShortcut[]) => void;
  onCancel: () => void;
}

/** "@mail" also has a web address. */
const opensNoApp = ({ draft }: (typeof voiceCommandExamples)[number]) =>
  draft.steps.every(({ kind, target = '' }) => kind !== 'launch' || target.startsWith('@'));

export function VoiceCommandEditor({ editing, surroundings, onSaved, onCancel }: VoiceCommandEditorProps) {
  const t = useTranslate();
  const { id } = editing;
  const { noKeys } = useWhatWorks();
  const opensApps = useOpensApps();
  const form = useDraftForm(
    editing.draft,
    (draft) => (id ? dorvane.voiceShortcuts.edit(id, draft) : dorvane.voiceShortcuts.add(draft)),
    ({ shortcuts }) => onSaved(shortcuts),
  );
  const forTheAgent = t('Sending, notes and anything that needs thinking go in an agent routine.');
  const texts = {
    heading: id ? t('Edit voice command') : t('New voice command'),
    examplePhrase: t('e.g. open my standup link'),
    footnote: noKeys ? forTheAgent : `${t('Runs the moment you say it.')} ${forTheAgent}`,
    add: t('Add command'),
  };
  return (
    <EditorCard
      form={form}
      texts={texts}
      examples={opensApps ? voiceCommandExamples : voiceCommandExamples.filter(opensNoApp)}
      isComplete={form.draft.steps.length > 0}
      onCancel={id ? onCancel : undefined}
    >
      <StepBuilder
        steps={form.draft.steps}
        surroundings={surroundings}
        onChange={(steps) => form.change({ steps })}
      />
    </EditorCard>
  );
}
