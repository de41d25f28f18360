// Has the user read a sentence aloud. Where people share a microphone, their own words are then told from those of others.
import { useEffect, useRef, useState } from 'react';
import type { Sayable } from '../../../../shared/language/said.ts';
import { LOCAL_SAMPLE_RATE } from '../../../../shared/transcription/local-models.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Muted } from '../../../kit/layout/page.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import { type Clip, Listening } from '../../../kit/sound/listening.ts';
import { decodeMono } from '../../../kit/sound/mono.ts';
import { Notice } from '../../../kit/status/states.tsx';
import { useShortDate } from '../dates.ts';

/** Twice as long as the voice needs. */
const READ_ALOUD = phrase(
  'I am reading this aloud so that Dorvane gets to know my voice. When several of us sit around one microphone, it can then tell which words were mine, and who asked for what.',
);

async function samplesOf(clip: Clip | null): Promise<Float32Array> {
  if (!clip) return new Float32Array();
  return decodeMono(new OfflineAudioContext(1, 1, LOCAL_SAMPLE_RATE), clip.audio);
}

export function OwnVoice() {
  const t = useTranslate();
  const shortDate = useShortDate();
  const { data: voice, set } = useBridgeData(() => dorvane.meet.voiceprint());
  const [isReading, setReading] = useState(false);
  const [outcome, setOutcome] = useState<Sayable>('');
  const listening = useRef<Listening>(undefined);

  const learn = useAction(async () => {
    const session = new Listening();
    listening.current = session;
    setOutcome('');
    setReading(true);
    const clip = await session.record().catch(() => undefined);
    setReading(false);
    if (clip === undefined) return { ok: false, message: phrase("The microphone isn't available.") };
    // The page was left in the middle of the sentence.
    if (listening.current !== session) return;
    const { ok, message, status } = await dorvane.meet.enrolVoice(await samplesOf(clip));
    set(status);
    if (ok) setOutcome(message);
    return { ok, message };
  });
  const forget = useAction(async () => {
    setOutcome('');
    set(await dorvane.meet.forgetVoiceprint());
  });

  useEffect(
    () => () => {
      const left = listening.current;
      listening.current = undefined;
      left?.end();
    },
    [],
  );

  const error = learn.error ?? forget.error;
  return (
    <SettingsRow
      title="Your voice in meetings"
      description="Where several people share your microphone, Dorvane can tell your words from theirs once it knows your voice. What it learns stays on this computer."
    >
      {isReading && <p>{t('“{words}”', { words: t(READ_ALOUD) })}</p>}
      {voice?.enrolled && !isReading && (
        <Muted>{t('Known since {date}.', { date: shortDate(voice.createdAt) })}</Muted>
      )}
      <Row>
        {isReading ? (
          <Button size="sm" variant="primary" onClick={() => listening.current?.end()}>
            {t('I have read it')}
          </Button>
        ) : (
          <Button size="sm" busy={learn.busy} onClick={learn.run}>
            {t(voice?.enrolled ? 'Read it again' : 'Read a sentence aloud')}
          </Button>
        )}
        {voice?.enrolled && !learn.busy && (
          <Button size="sm" variant="ghost" busy={forget.busy} onClick={forget.run}>
            {t('Forget my voice')}
          </Button>
        )}
      </Row>
      {error && <Notice tone="danger">{t(error)}</Notice>}
      {outcome && <Notice tone="success">{t(outcome)}</Notice>}
    </SettingsRow>
  );
}
