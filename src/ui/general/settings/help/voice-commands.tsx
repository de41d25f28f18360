// Lists what can be said while dictating, in the words of the language that is read.
import { SPOKEN_COMMANDS, SPOKEN_MARKS } from '../../../../shared/commands/command-guide.ts';
import { useSettings } from '../../../kit/data/use-settings.ts';
import { useWhatWorks } from '../../../kit/data/what-works.tsx';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import styles from './voice-commands.module.css';

const MARKS: Record<keyof typeof SPOKEN_MARKS, string> = {
  'full stop': phrase('ends the sentence'),
  comma: phrase('writes a comma'),
  'question mark': phrase('writes a question mark'),
  'new line': phrase('starts a new line'),
  'new paragraph': phrase('starts a new paragraph'),
};

const COMMANDS: Record<keyof typeof SPOKEN_COMMANDS, string> = {
  'send it': phrase('presses Enter, also at the end of a dictation'),
  'undo that': phrase('takes back the last change'),
  'select all': phrase('selects everything'),
  'copy that': phrase('copies what is selected'),
  'scroll down': phrase('shows what is further down'),
  'open YouTube': phrase('opens a site'),
  'turn the volume up': phrase('makes the sound louder'),
};

interface CommandListProps {
  inArabic: Readonly<Record<string, string>>;
  effects: Readonly<Record<string, string>>;
}

function CommandList({ inArabic, effects }: CommandListProps) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  return (
    <dl className={styles.commands}>
      {Object.entries(effects).map(([english, effect]) => (
        <div key={english}>
          <dt>{code === 'ar' ? inArabic[english] : english}</dt>
          <dd>{t(effect)}</dd>
        </div>
      ))}
    </dl>
  );
}

/** What is switched off under Text is not listed. */
export function VoiceCommandRows() {
  const { noKeys } = useWhatWorks();
  const { voiceCommandsEnabled, voiceActionsEnabled } = useSettings().settings;
  return (
    <>
      {voiceCommandsEnabled && (
        <SettingsRow
          title="What you can say while you dictate"
          description="In the middle of a sentence, and it is done instead of written."
        >
          <CommandList inArabic={SPOKEN_MARKS} effects={MARKS} />
        </SettingsRow>
      )}
      {voiceActionsEnabled && !noKeys && (
        <SettingsRow
          title="What you can say on its own"
          description="As the whole of a dictation, for the program in front of you."
        >
          <CommandList inArabic={SPOKEN_COMMANDS} effects={COMMANDS} />
        </SettingsRow>
      )}
    </>
  );
}
