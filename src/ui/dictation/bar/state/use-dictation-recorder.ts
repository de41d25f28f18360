// The page's one recorder, connected to the microphone, the cues and the main process.
import { useEffect, useState, useSyncExternalStore } from 'react';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { translateFor } from '../../../kit/language/ui-language.ts';
import { applySoundSettings, playEarcon, warmEarcons } from '../../../kit/sound/cue-player.ts';
import { onBarMessage } from './bar-messages.ts';
import { DictationRecorder } from './dictation-recorder.ts';
import { prepareAudioGraph } from '../recorder/audio-graph.ts';
import { samplesFor } from '../recorder/local-decoding.ts';
import { MicrophoneRecording } from '../recorder/microphone-recording.ts';
import { SETTINGS_UNTIL_READ } from '../recorder/recording.ts';

function createRecorder() {
  let stored: Settings | undefined;
  const settings = () => stored ?? SETTINGS_UNTIL_READ;
  const recorder = new DictationRecorder({
    bridge: dorvane,
    newRecording: () => new MicrophoneRecording(settings),
    samplesFor: (audio) => samplesFor(settings().transcription, audio, 'the kept recording'),
    playCue: playEarcon,
    translate: (sentence) => translateFor(stored?.uiLanguage, sentence),
    showsAtRest: () => settings().showBarAlways,
  });
  function applySettings(changed: Settings): void {
    stored = changed;
    applySoundSettings(changed);
  }
  return { recorder, applySettings };
}

export function useDictationRecorder(settings: Settings | undefined) {
  const [{ recorder, applySettings }] = useState(createRecorder);

  useEffect(() => {
    if (settings) applySettings(settings);
  }, [settings, applySettings]);

  useEffect(() => {
    warmEarcons();
    prepareAudioGraph();
    const unsubscribe = onBarMessage(recorder.receive);
    return () => {
      unsubscribe();
      recorder.dispose();
    };
  }, [recorder]);

  const { level, start, stop, cancel, pasteHeld, redictate } = recorder;
  const snapshot = useSyncExternalStore(recorder.subscribe, recorder.snapshot);
  return { ...snapshot, level, start, stop, cancel, pasteHeld, redictate };
}

export type Recorder = ReturnType<typeof useDictationRecorder>;
