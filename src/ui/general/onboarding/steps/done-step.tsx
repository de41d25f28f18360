// The last step: what works now, what is missing with a way to mend it, and which steps are left.
import type { SlideId } from '../../../../shared/onboarding/slides.ts';
import { LanguageModelNotice, SpeechNotice } from '../../../agent/providers/provider-notices.tsx';
import { Button } from '../../../kit/controls/button.tsx';
import { Chip } from '../../../kit/controls/chips.tsx';
import { useTakesSpoken } from '../../../kit/data/use-takes-spoken.ts';
import { useWhatWorks } from '../../../kit/data/what-works.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import type { Translate } from '../../../kit/language/phrase.ts';
import { Stack } from '../../../kit/layout/stack.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { MicBlockedBanner } from '../../../shell/frame/mic-blocked-banner.tsx';
import { BrowserNotice } from '../../integrations/helper/browser-notice.tsx';
import { Note } from '../../settings/pane-parts.tsx';
import type { OnboardingTexts } from '../texts/english.ts';
import { agentKeyOf, DoneLine, StepHeading, WithKeys, type StepProps } from './step-parts.tsx';
import styles from './steps.module.css';
import { useOfflineParts } from './use-offline-parts.ts';

/** Of these, a notice tells what is missing. */
const TOLD_BY_NOTICES: readonly SlideId[] = ['signin', 'chrome', 'background'];

/** The heading of a step's page. */
function titleOf(slide: SlideId, texts: OnboardingTexts, t: Translate): string {
  if (slide === 'dataset-consent') return t('Help improve Dorvane');
  return texts[slide === 'say-it' ? 'sayIt' : slide].title;
}

/** What is missing for work without a connection. */
function OfflineNotice({ texts: { background, done }, settings, onVisit }: StepProps) {
  const t = useTranslate();
  const { lacksModel, lacksVoice, voice, isArriving, why } = useOfflineParts(settings);
  const missing = [
    lacksModel && background.noRecogniser,
    lacksVoice && voice && `${background.voice}: ${t(voice.message)}`,
  ].filter(Boolean);
  if (missing.length === 0) return null;
  return (
    <Notice
      title={done.notOffline}
      action={
        <Button size="sm" onClick={() => onVisit('background')}>
          {t('Set it up')}
        </Button>
      }
    >
      {isArriving
        ? background.arriving
        : [...missing, why && t(why)].map((line, index) => line && <div key={index}>{line}</div>)}
    </Notice>
  );
}

export function DoneStep(props: StepProps) {
  const { texts: all, settings, left, onVisit } = props;
  const t = useTranslate();
  const { done: texts } = all;
  const { dictates, agentWorks, hasBrowser, isSignedIn, noKeys } = useWhatWorks();
  const takesSpoken = useTakesSpoken(settings.agentOffWithoutHelper);
  const agent = agentKeyOf(settings);
  const withAgent = agent.isHeld ? texts.ledeAgentKey : texts.ledeAgentPressed;
  const withKeys = agentWorks && takesSpoken && agent.chord ? withAgent : texts.ledeDictation;
  const how = noKeys ? texts.ledeHere : withKeys;
  const listed = left.filter((slide) => !TOLD_BY_NOTICES.includes(slide));
  return (
    <>
      <StepHeading
        title={dictates && agentWorks && hasBrowser ? texts.title : texts.almost}
        lede={
          <WithKeys
            text={dictates ? how : texts.ledeMissing}
            chords={{ key: settings.hotkey, agent: agent.chord }}
          />
        }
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
      {agentWorks && <DoneLine>{takesSpoken ? texts.agentReady : texts.agentTyped}</DoneLine>}
      <LanguageModelNotice />
      <BrowserNotice />
      <OfflineNotice {...props} />
      {listed.length > 0 && (
        <Stack className={styles.skipped}>
          <Note>{texts.skipped}</Note>
          <ul>
            {listed.map((slide) => (
              <li key={slide}>
                <Chip onClick={() => onVisit(slide)}>{titleOf(slide, all, t)}</Chip>
              </li>
            ))}
          </ul>
        </Stack>
      )}
    </>
  );
}
