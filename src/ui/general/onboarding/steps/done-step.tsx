// The last step: what works now, what is missing with a way to mend it, and what was skipped.
import type { SlideId } from '../../../../shared/onboarding/slides.ts';
import { LanguageModelNotice, SpeechNotice } from '../../../agent/providers/provider-notices.tsx';
import { Button } from '../../../kit/controls/button.tsx';
import { Chip } from '../../../kit/controls/chips.tsx';
import { useWhatWorks } from '../../../kit/data/what-works.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Stack } from '../../../kit/layout/stack.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { MicBlockedBanner } from '../../../shell/frame/mic-blocked-banner.tsx';
import { BrowserNotice } from '../../integrations/helper/browser-notice.tsx';
import { Note } from '../../settings/pane-parts.tsx';
import { DoneLine, StepHeading, WithKeys, type StepProps } from './step-parts.tsx';
import styles from './steps.module.css';

export function DoneStep({ texts: all, settings, skipped, onVisit }: StepProps) {
  const t = useTranslate();
  const { done: texts, slides } = all;
  const { dictates, dictatesOffline, agentWorks, hasBrowser, isSignedIn, noKeys } = useWhatWorks();
  const agent = settings.agentHotkeyAlt ? '' : settings.agentHotkey;
  const withAgent = agent ? texts.ledeAgentKey : texts.lede;
  const withKeys = agentWorks && hasBrowser ? withAgent : texts.ledeDictation;
  const how = noKeys ? texts.ledeHere : withKeys;
  /** Of the first two the notices above tell, while they are missing. The last may be there without its step. */
  const isSettled = (slide: SlideId) =>
    slide === 'signin' || slide === 'chrome' || (slide === 'background' && dictatesOffline);
  const revisited = skipped.filter((slide) => slides[slide] && !isSettled(slide));
  return (
    <>
      <StepHeading
        title={dictates && agentWorks && hasBrowser ? texts.title : texts.almost}
        lede={<WithKeys text={dictates ? how : texts.ledeMissing} chords={{ key: settings.hotkey, agent }} />}
      />
      {!isSignedIn && (
        <Notice
          title={texts.signedOut}
          action={
            <Button size="sm" onClick={() => onVisit('signin')}>
              {texts.signIn}
            </Button>
          }
        />
      )}
      {dictates && <DoneLine>{texts.dictates}</DoneLine>}
      <MicBlockedBanner />
      {noKeys && <Notice>{t(noKeys)}</Notice>}
      <SpeechNotice />
      {agentWorks && <DoneLine>{hasBrowser ? texts.agentReady : texts.agentTyped}</DoneLine>}
      <LanguageModelNotice />
      <BrowserNotice />
      {revisited.length > 0 && (
        <Stack className={styles.skipped}>
          <Note>{texts.skipped}</Note>
          <ul>
            {revisited.map((slide) => (
              <li key={slide}>
                <Chip onClick={() => onVisit(slide)}>{slides[slide]}</Chip>
              </li>
            ))}
          </ul>
        </Stack>
      )}
    </>
  );
}
