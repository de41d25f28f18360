// What the write-up could not settle. Yes, or an answer that is said aloud; and a name for a voice without one.
import { Mic } from 'lucide-react';
import { useRef, useState } from 'react';
import { failureText } from '../../../../shared/bridge/ipc-error-text.ts';
import { asString } from '../../../../shared/basics/records.ts';
import { fillPlaceholders, type Sayable } from '../../../../shared/language/said.ts';
import { isOpenQuestion } from '../../../../shared/language/open-question.ts';
import { useVoiceCapture } from '../../../agent/card/voice/use-voice-capture.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Words } from '../../../kit/language/words.tsx';
import { Card } from '../../../kit/layout/card.tsx';
import { Muted, Section } from '../../../kit/layout/page.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { shownName } from '../shown-name.ts';
import type { WrapSectionProps } from './section-props.ts';
import { NameSpeakerField } from './speaker-field.tsx';

const SILENCE_MS = 1400;
const NOT_HEARD = phrase('Nothing was heard — try again.');
const NOT_KEPT = phrase('Your answer could not be kept. Try again.');

export function Questions({ wrap: { questions, segments, meetingId }, onWrap, onFlash }: WrapSectionProps) {
  const t = useTranslate();
  /** The one that is being answered aloud. */
  const [spoken, setSpoken] = useState<string | null>(null);
  const asked = useRef<string>(null);
  const [sending, setSending] = useState(false);

  async function sendSpeech(audio: Uint8Array, mimeType: string): Promise<void> {
    setSending(true);
    try {
      const wrap = await dorvane.meet.answerSpeech(audio, mimeType, asked.current);
      if (wrap) onWrap(wrap);
      const isAnswered = wrap?.questions.some(({ id, answer }) => id === asked.current && answer !== null);
      onFlash(isAnswered ? phrase('Got it') : NOT_HEARD);
    } catch (error) {
      onFlash(failureText(error, NOT_KEPT));
    }
    setSending(false);
    setSpoken(null);
  }
  const microphone = useVoiceCapture({
    onAudio: ({ bytes, mimeType }) => void sendSpeech(bytes, mimeType),
    onNothing: () => setSpoken(null),
  });

  const current = microphone.error && !microphone.recording ? null : spoken;

  function listen(id: string): void {
    if (current === id) return microphone.stop();
    asked.current = id;
    setSpoken(id);
    microphone.start({ mode: 'handsfree', silenceMs: SILENCE_MS, replyTo: null, trigger: 'key' });
  }
  async function agree(id: string): Promise<void> {
    try {
      const wrap = await dorvane.meet.answer(id, 'Yes');
      if (wrap) onWrap(wrap);
      else onFlash(NOT_KEPT);
    } catch (error) {
      onFlash(failureText(error, NOT_KEPT));
    }
  }

  const shownText = (text: Sayable) =>
    typeof text === 'string'
      ? text
      : t(text.text, { ...text.values, name: shownName(asString(text.values?.name), t) });
  /** A line of the speaker whose name is asked for. */
  const lineOfUnnamed = (asked: string) =>
    segments.find(({ speaker }) => asked.startsWith(`Who was ${speaker}?`));

  if (questions.length === 0) return null;
  const left = questions.filter(({ answer }) => answer === null).length;
  return (
    <Section title={t('Quick check')} description={t('{count} left', { count: left })}>
      <Stack>
        {microphone.error && <Notice tone="danger">{t(microphone.error)}</Notice>}
        {questions.map(({ id, text, answer }) => {
          const segment = answer === null && lineOfUnnamed(fillPlaceholders(text));
          return (
            <Card key={id}>
              <Stack gap={2}>
                <p dir="auto">{shownText(text)}</p>
                {segment ? (
                  <NameSpeakerField {...{ segment, meetingId, onWrap, onFlash }} />
                ) : answer === null ? (
                  <Row>
                    {!isOpenQuestion(fillPlaceholders(text)) && (
                      <Button size="sm" disabled={current !== null} onClick={() => void agree(id)}>
                        {t('Yes')}
                      </Button>
                    )}
                    <Button
                      size="sm"
                      variant="ghost"
                      icon={Mic}
                      disabled={sending || (current !== null && current !== id)}
                      onClick={() => listen(id)}
                    >
                      {current === id
                        ? t(sending ? '…' : 'Listening…')
                        : t(isOpenQuestion(fillPlaceholders(text)) ? 'Say the answer' : "No, I'll say it")}
                    </Button>
                  </Row>
                ) : (
                  <Muted>
                    {t('You said:')} <Words text={answer} />
                  </Muted>
                )}
              </Stack>
            </Card>
          );
        })}
      </Stack>
    </Section>
  );
}
