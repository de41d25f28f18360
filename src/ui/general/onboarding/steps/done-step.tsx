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
import type { OnboardingTexts } from '../texts/english.ts';
import { agentKeyOf, DoneLine, StepHeading, WithKeys, type StepProps } from './step-parts.tsx';
import styles from './steps.module.css';
import { useOfflineParts } from './use-offline-parts.ts';

/**
 * The skipped steps that are listed, by the texts whose title heads their page. Notices tell of what others left
 * missing, and where a page shows a choice that holds already, going on accepts it.
 */
const LISTED = {
  language: 'language',
  dictation: 'dictation',
  job: 'job',
  permissions: 'permissions',
  memory: 'memory',
  hotkeys: 'hotkeys',
  'say-it': 'sayIt',
} as const satisfies Partial<Record<SlideId, keyof OnboardingTexts>>;

const isListed = (slide: SlideId): slide is keyof typeof LISTED => slide in LISTED;

/** What is missing for work without a connection. Nobody is told of what they have turned off. */
function OfflineNotice({ texts: { background, done }, settings, onVisit }: StepProps) {
  const t = useTranslate();
  const { isKnown, hasModel, hasVoice, voice, isArriving, why } = useOfflineParts(settings);
  const missing = [
    !hasModel && settings.transcription !== 'cloud' && background.noRecogniser,
    !hasVoice && settings.agentVoice && voice && `${background.voice}: ${t(voice.message)}`,
  ].filter(Boolean);
  if (!isKnown || missing.length === 0) return null;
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
  const { texts: all, settings, skipped, onVisit } = props;
  const t = useTranslate();
  const { done: texts } = all;
  const { dictates, agentWorks, hasBrowser, isSignedIn, noKeys } = useWhatWorks();
  const agent = agentKeyOf(settings);
  const withAgent = agent.isHeld ? texts.ledeAgentKey : texts.ledeAgentPressed;
  const withKeys = agentWorks && hasBrowser && agent.chord ? withAgent : texts.ledeDictation;
  const how = noKeys ? texts.ledeHere : withKeys;
  const revisited = skipped.filter(isListed);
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
      {agentWorks && <DoneLine>{hasBrowser ? texts.agentReady : texts.agentTyped}</DoneLine>}
      <LanguageModelNotice />
      <BrowserNotice />
      <OfflineNotice {...props} />
      {revisited.length > 0 && (
        <Stack className={styles.skipped}>
          <Note>{texts.skipped}</Note>
          <ul>
            {revisited.map((slide) => (
              <li key={slide}>
                <Chip onClick={() => onVisit(slide)}>{all[LISTED[slide]].title}</Chip>
              </li>
            ))}
          </ul>
        </Stack>
      )}
    </>
  );
}
