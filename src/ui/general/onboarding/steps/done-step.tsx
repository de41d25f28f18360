// The last step: what to do now, what is still to be set up, and what was skipped.
import {
  LanguageModelNotice,
  SpeechNotice,
  useSomethingMissing,
} from '../../../agent/providers/provider-notices.tsx';
import { Badge } from '../../../kit/controls/chips.tsx';
import { Stack } from '../../../kit/layout/stack.tsx';
import { Note } from '../../settings/pane-parts.tsx';
import { StepHeading, WithKeys, type StepProps } from './step-parts.tsx';
import styles from './steps.module.css';

export function DoneStep({ texts: { done: texts, slides }, settings, skipped }: StepProps) {
  const agent = settings.agentHotkeyAlt ? '' : settings.agentHotkey;
  const withAgent = agent ? texts.ledeAgentKey : texts.lede;
  const isMissing = useSomethingMissing();
  const names = skipped.flatMap((slide) => slides[slide] ?? []);
  return (
    <>
      <StepHeading
        title={isMissing ? texts.almost : texts.title}
        lede={
          <WithKeys
            text={settings.agentOffWithoutHelper ? texts.ledeAgentOff : withAgent}
            chords={{ key: settings.hotkey, agent }}
          />
        }
      />
      <SpeechNotice />
      <LanguageModelNotice />
      {names.length > 0 && (
        <Stack className={styles.skipped}>
          <Note>{texts.skipped}</Note>
          <ul>
            {names.map((name) => (
              <li key={name}>
                <Badge>{name}</Badge>
              </li>
            ))}
          </ul>
        </Stack>
      )}
    </>
  );
}
