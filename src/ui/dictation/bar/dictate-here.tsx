// Dictating into a page of Dorvane's own, for where no keys reach the program. It hears through the page's microphone.
import { Mic, Square } from 'lucide-react';
import { useEffect, useEffectEvent } from 'react';
import { dorvane } from '../../kit/bridge.ts';
import { IconButton } from '../../kit/controls/button.tsx';
import { useSettings } from '../../kit/data/use-settings.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { isRecording, type RecorderState } from './state/recorder-state.ts';
import { useDictationRecorder } from './state/use-dictation-recorder.ts';

export function useDictationHere(onText: (text: string) => void) {
  const t = useTranslate();
  const recorder = useDictationRecorder(useSettings().settings);
  const take = useEffectEvent((text: string) => text.trim() && onText(text.trim()));
  useEffect(() => dorvane.recording.onFinal((text) => void take(text)), []);

  const own: Partial<Record<RecorderState, string>> = {
    listening: t('Listening. Press again when you are done.'),
    processing: t('Writing it down…'),
  };
  const isListening = isRecording(recorder.state);
  return {
    isListening,
    toggle: () => (isListening ? recorder.stop() : recorder.start()),
    /** What the bar says of a text that is done is about the program that it went to, and here there is none. */
    status: recorder.state === 'done' ? '' : recorder.message || (own[recorder.state] ?? ''),
    hasFailed: recorder.state === 'error',
  };
}

interface DictateButtonProps {
  dictation: ReturnType<typeof useDictationHere>;
  className?: string;
}

export function DictateButton({ dictation: { isListening, toggle }, className }: DictateButtonProps) {
  const t = useTranslate();
  return (
    <IconButton
      label={t(isListening ? 'Stop dictating' : 'Start dictating')}
      aria-pressed={isListening}
      className={className}
      onClick={toggle}
    >
      {isListening ? <Square size={17} aria-hidden /> : <Mic size={19} aria-hidden />}
    </IconButton>
  );
}
