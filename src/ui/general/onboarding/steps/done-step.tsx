// The last step: what works now, what is missing with a way to mend it, and what was skipped.
import { useState } from 'react';
import {
  LanguageModelNotice,
  SpeechNotice,
  useIsWaiting,
} from '../../../agent/providers/provider-notices.tsx';
import { Button } from '../../../kit/controls/button.tsx';
import { Badge } from '../../../kit/controls/chips.tsx';
import { Modal } from '../../../kit/layout/modal.tsx';
import { Stack } from '../../../kit/layout/stack.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { BrowserHelperPanel } from '../../integrations/helper/browser-helper-panel.tsx';
import { Note } from '../../settings/pane-parts.tsx';
import type { OnboardingTexts } from '../texts/english.ts';
import { useHelperConnected } from './browser-helper-step.tsx';
import { DoneLine, StepHeading, WithKeys, type StepProps } from './step-parts.tsx';
import styles from './steps.module.css';

function BrowserNotice({ texts }: { texts: OnboardingTexts }) {
  const [open, setOpen] = useState(false);
  const button = (
    <Button size="sm" onClick={() => setOpen(true)}>
      {texts.done.connect}
    </Button>
  );
  return (
    <>
      <Notice action={button}>{texts.done.noBrowser}</Notice>
      <Modal open={open} title={texts.chrome.title} onClose={() => setOpen(false)}>
        <BrowserHelperPanel compact />
      </Modal>
    </>
  );
}

export function DoneStep({ texts: all, settings, skipped }: StepProps) {
  const { done: texts, slides } = all;
  const agent = settings.agentHotkeyAlt ? '' : settings.agentHotkey;
  const withAgent = agent ? texts.ledeAgentKey : texts.lede;
  const dictates = !useIsWaiting('speech');
  const hasModel = !useIsWaiting('language');
  const hasBrowser = useHelperConnected() !== false;
  const agentWorks = hasModel && hasBrowser;
  const names = skipped.flatMap((slide) => slides[slide] ?? []);
  return (
    <>
      <StepHeading
        title={dictates && agentWorks ? texts.title : texts.almost}
        lede={
          <WithKeys
            text={settings.agentOffWithoutHelper ? texts.ledeAgentOff : withAgent}
            chords={{ key: settings.hotkey, agent }}
          />
        }
      />
      <DoneLine on={dictates}>{dictates ? texts.dictates : texts.cannotDictate}</DoneLine>
      <SpeechNotice />
      <DoneLine on={agentWorks}>{agentWorks ? texts.agentReady : texts.noAgent}</DoneLine>
      <LanguageModelNotice />
      {!hasBrowser && <BrowserNotice texts={all} />}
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
