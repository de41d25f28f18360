// The state of one show of the feedback card, and what its buttons do.
import { useRef, useState, type RefObject } from 'react';
import { flushSync } from 'react-dom';
import type { FeedbackShow, SentCode } from '../../../../shared/feedback/card.ts';
import { isRunTrigger, saysSomething, type FeedbackTag } from '../../../../shared/feedback/report.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { useEvery } from '../../../kit/data/use-timers.ts';
import { NO_DICTATION, NOT_SENT, REFUSALS } from './card-texts.ts';

const LISTENING_POLL_MS = 600;

/** The main process does not say when a dictation ends by itself, so the card asks. */
function useListening() {
  const [listening, setListening] = useState(false);
  useEvery(
    LISTENING_POLL_MS,
    () => void dorvane.feedbackCard.dictating().then((going) => going || setListening(false)),
    listening,
  );
  return [listening, setListening] as const;
}

export function useComposer(show: FeedbackShow, textBox: RefObject<HTMLTextAreaElement | null>) {
  const isAboutRun = isRunTrigger(show.trigger);
  const [text, setText] = useState('');
  const [tag, setTag] = useState<FeedbackTag | null>(isAboutRun ? 'problem' : null);
  const [screenshot, setScreenshot] = useState(false);
  const [listening, setListening] = useListening();
  const [sending, setSending] = useState(false);
  const [notice, setNotice] = useState<string>();
  const [result, setResult] = useState<SentCode>();
  const wasTouched = useRef(false);

  function touch(): void {
    if (!wasTouched.current) void dorvane.feedbackCard.touched();
    wasTouched.current = true;
  }

  async function dictate(): Promise<void> {
    touch();
    // The dictated words land at the caret, and must not run into the last typed one.
    if (/\S$/.test(text)) flushSync(() => setText(`${text} `));
    const box = textBox.current;
    box?.focus();
    box?.setSelectionRange(box.value.length, box.value.length);

    const answer = await dorvane.feedbackCard.dictate().catch(() => 'refused');
    if (answer === 'stopped') return;
    setListening(answer === 'started');
    setNotice(answer === 'started' ? undefined : NO_DICTATION);
  }

  async function send(): Promise<void> {
    if (sending) return;
    touch();
    setSending(true);
    setNotice(undefined);
    const answer = await dorvane.feedbackCard.send({ text, tag, screenshot }).catch(() => null);
    if (answer?.ok) setResult(answer.code);
    else setNotice(answer ? REFUSALS[answer.code] : NOT_SENT);
    setSending(false);
  }

  const canSend = saysSomething(text, tag, isAboutRun && show.runId !== null);
  return {
    text,
    setText,
    tag,
    setTag,
    screenshot,
    setScreenshot,
    listening,
    sending,
    notice,
    result,
    canSend,
    touch,
    dictate,
    send,
  };
}
