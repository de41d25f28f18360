// The last step: what to do now, and what was skipped.
import { Badge } from '../../../kit/controls/chips.tsx';
import { Stack } from '../../../kit/layout/stack.tsx';
import { Note } from '../../settings/pane-parts.tsx';
import { StepHeading, WithKeys, type StepProps } from './step-parts.tsx';
import styles from './steps.module.css';

export function DoneStep({ texts: { done: texts, slides }, settings, skipped }: StepProps) {
  const agent = settings.agentHotkeyAlt ? '' : settings.agentHotkey;
  const names = skipped.flatMap((slide) => slides[slide] ?? []);
  return (
    <>
      <StepHeading
        title={texts.title}
        lede={
          <WithKeys text={agent ? texts.ledeAgentKey : texts.lede} chords={{ key: settings.hotkey, agent }} />
        }
      />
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
