// Says what is still to be set up, or does not answer, where the user would otherwise try and fail. Each shows nothing
// once all is well.
import { type ReactNode, useState } from 'react';
import type { ProviderKind } from '../../../shared/account/model-settings.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useWhatWorks } from '../../kit/data/what-works.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Notice } from '../../kit/status/states.tsx';
import { OfflineDownload } from './offline-download.tsx';
import { ProviderDialog } from './provider-dialog.tsx';
import { TROUBLES } from './troubles.ts';
import { VoiceStaysHere } from './voice-stays-here.tsx';

interface ProviderNoticeProps {
  kind: ProviderKind;
  /** What needs it, where that is less than all. */
  use?: 'recordings';
  /** What is missing, around the button that opens the form. */
  missing: ((button: ReactNode) => ReactNode) | false;
  /** The form was closed. Where all is well now, the button that opened it is gone, and cannot take the cursor back. */
  onClosed?: () => void;
}

/** The form outlives its notice, to say how the provider answered. */
function ProviderNotice({ kind, use, missing, onClosed }: ProviderNoticeProps) {
  const t = useTranslate();
  const [open, setOpen] = useState(false);
  const { trouble } = useWhatWorks()[use ?? kind];
  const button = (
    <Button size="sm" onClick={() => setOpen(true)}>
      {t(missing ? 'Set it up' : 'Change')}
    </Button>
  );
  function close() {
    setOpen(false);
    onClosed?.();
  }
  return (
    <>
      {missing && missing(button)}
      {!missing && trouble && (
        <Notice tone="warning" title={t(TROUBLES[kind][trouble.kind])} action={button}>
          <bdi dir="ltr">{trouble.address}</bdi>
        </Notice>
      )}
      {open && <ProviderDialog kind={kind} onClose={close} />}
    </>
  );
}

/** Whoever has turned the agent off is told only of a model that is set and fails: it tidies dictation too. */
export function LanguageModelNotice({ ofAgent = true }) {
  const t = useTranslate();
  const { isSet } = useWhatWorks().language;
  const missing = (button: ReactNode) => (
    <Notice title={t('The agent needs a language model')} action={button}>
      {t('One that runs on this computer will do, or a provider of your choice.')}
    </Notice>
  );
  return <ProviderNotice kind="language" missing={ofAgent && !isSet && missing} />;
}

interface CleanupNoticeProps {
  /** What needs it. */
  title: string;
  /** What becomes of the words without one. */
  meanwhile?: string;
}

/** Where a model is to do something with what was dictated. */
export function CleanupNotice({
  title,
  meanwhile = 'Until there is one, your words are tidied by simple rules alone.',
}: CleanupNoticeProps) {
  const t = useTranslate();
  const { isSet } = useWhatWorks().language;
  const missing = (button: ReactNode) => (
    <Notice title={t(title)} action={button}>
      {t(meanwhile)}
    </Notice>
  );
  return <ProviderNotice kind="language" missing={!isSet && missing} />;
}

/** Only a provider writes down what is recorded, also where this computer's recogniser takes dictation. */
export function MeetingsNotices() {
  const t = useTranslate();
  const { recordings, language } = useWhatWorks();
  const noSpeech = (button: ReactNode) => (
    <Notice title={t('Meetings need a speech provider')} action={button}>
      {t('You can record without one, but nothing is written down until it is set.')}
    </Notice>
  );
  const noLanguage = (button: ReactNode) => (
    <Notice title={t('Summaries and tasks need a language model')} action={button}>
      {t('Until there is one, a meeting has its transcript alone.')}
    </Notice>
  );
  return (
    <>
      <ProviderNotice kind="speech" use="recordings" missing={!recordings.isSet && noSpeech} />
      <ProviderNotice kind="language" missing={recordings.isSet && !language.isSet && noLanguage} />
    </>
  );
}

/** A first run without a speech provider chooses this computer's recogniser, whose model may be slow to arrive. */
export function SpeechNotice({ onSetUp }: { onSetUp?: () => void }) {
  const t = useTranslate();
  const { lacks } = useWhatWorks().speech;
  const title = t('Dictation is waiting for its speech model');
  const missing = (button: ReactNode) =>
    lacks === 'leave' ? (
      <VoiceStaysHere title={title} onSwitched={onSetUp} />
    ) : (
      <Notice title={title} action={button}>
        <OfflineDownload />
        <p>{t('You can use a speech provider instead.')}</p>
      </Notice>
    );
  return <ProviderNotice kind="speech" missing={lacks !== null && missing} onClosed={onSetUp} />;
}
