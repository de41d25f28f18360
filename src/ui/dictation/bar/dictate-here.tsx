// Dictating into a page of Dorvane's own, for where no keys reach the program. It hears through the page's microphone.
import { Mic, Square } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { dorvane } from '../../kit/bridge.ts';
import { IconButton } from '../../kit/controls/button.tsx';
import { useSettings } from '../../kit/data/use-settings.ts';
import { useWindowEvent } from '../../kit/data/use-window-event.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { useMicrophoneRefused } from '../../kit/sound/use-microphone-refused.ts';
import styles from './dictate-here.module.css';
import { isRecording, type RecorderState } from './state/recorder-state.ts';
import { useDictationRecorder } from './state/use-dictation-recorder.ts';

const REFUSED = phrase(
  'Your browser lets this page hear nothing, so dictation cannot work. Allow the microphone beside the address at the top, then press again.',
);
const CANCELLED = phrase('Cancelled. Nothing was written.');
const HEARD_NOTHING = phrase('Nothing was heard. Press the microphone, talk, and press it again.');

const LISTENING = phrase('Listening. Press again when you are done, or Esc to cancel.');
const WRITING = phrase('Writing it down…');

interface Ending {
  /** In the interface's language. */
  text: string;
  hasFailed?: true;
}

/** The bar's words go after a moment. On a page, how a dictation ended stands until the next. */
function useEnding(state: RecorderState, message: string) {
  const t = useTranslate();
  const [last, setLast] = useState<{ state: RecorderState; ending: Ending | null }>({ state, ending: null });
  if (state !== last.state) setLast({ state, ending: endingOf() });

  function endingOf(): Ending | null {
    if (state === 'error') return { text: message, hasFailed: true };
    const wasUnderWay = isRecording(last.state) || last.state === 'processing';
    if (state === 'idle') return wasUnderWay ? { text: t(HEARD_NOTHING) } : last.ending;
    // What the bar says of a text that is done is about the program that it went to, and here there is none. News that
    // comes by itself is of a dictation that had been kept.
    return state === 'done' && !wasUnderWay && message ? { text: message } : null;
  }

  const cancelled = () => setLast({ state: 'idle', ending: { text: t(CANCELLED) } });
  return [last.ending, cancelled] as const;
}

export function useDictationHere(onText: (text: string) => void) {
  const t = useTranslate();
  const { state, message, level, start, stop, cancel } = useDictationRecorder(useSettings().settings);
  const [ending, setCancelled] = useEnding(state, message);
  const isRefused = useMicrophoneRefused();
  const take = useEffectEvent((text: string) => text.trim() && onText(text.trim()));
  useEffect(() => dorvane.recording.onFinal((text) => void take(text)), []);

  const isListening = isRecording(state);
  const isUnderWay = isListening || state === 'processing';
  useWindowEvent('keydown', (event) => {
    if (!isUnderWay || !(event instanceof KeyboardEvent) || event.key !== 'Escape') return;
    event.preventDefault();
    cancel();
    setCancelled();
  });

  const underWay = message || t(isListening ? LISTENING : WRITING);
  const now = isUnderWay ? underWay : (ending?.text ?? '');
  return {
    isListening,
    level,
    toggle: () => (isListening ? stop() : start()),
    status: isRefused ? t(REFUSED) : now,
    hasFailed: isRefused || ending?.hasFailed === true,
  };
}

/** It moves with the voice, and with nothing else. */
function VoiceLevel({ level }: { level: () => number }) {
  const bars = useRef<HTMLSpanElement>(null);
  useEffect(() => {
    let frame = requestAnimationFrame(function draw() {
      bars.current?.style.setProperty('--level', level().toFixed(2));
      frame = requestAnimationFrame(draw);
    });
    return () => cancelAnimationFrame(frame);
  }, [level]);
  return (
    <span ref={bars} className={styles.level} aria-hidden>
      <i />
      <i />
      <i />
      <i />
      <i />
    </span>
  );
}

interface DictateButtonProps {
  dictation: ReturnType<typeof useDictationHere>;
  className?: string;
}

export function DictateButton({ dictation: { isListening, level, toggle }, className }: DictateButtonProps) {
  const t = useTranslate();
  return (
    <>
      {isListening && <VoiceLevel level={level} />}
      <IconButton
        label={t(isListening ? 'Stop dictating' : 'Start dictating')}
        aria-pressed={isListening}
        className={className}
        onClick={toggle}
      >
        {isListening ? <Square size={17} aria-hidden /> : <Mic size={19} aria-hidden />}
      </IconButton>
    </>
  );
}
