// The card's microphone, opened and closed by the main process, and sending it what was said.
import { useEffect, useRef } from 'react';
import { dorvane } from '../../../kit/bridge.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { giveKeyboardBack } from '../window/card-input.ts';
import { onListenMessage } from './listen-messages.ts';
import { useVoiceCapture, type Microphone } from './use-voice-capture.ts';

export function useAgentMicrophone(): Microphone {
  const { data: liveMode } = useBridgeData(() => dorvane.realtime.get(), {
    follow: dorvane.realtime.onState,
  });
  const isLive = useRef(false);
  useEffect(() => {
    isLive.current = liveMode === true;
  }, [liveMode]);

  const microphone = useVoiceCapture({
    onAudio({ bytes, mimeType, durationMs, heardSpeech, speechMs }, replyTo) {
      // Whoever has spoken goes on typing elsewhere, also where the words were no answer and the question still waits.
      giveKeyboardBack();
      void dorvane.agent.speech(bytes, mimeType, replyTo, durationMs, heardSpeech, speechMs);
    },
    onNothing: (trouble) => void dorvane.agent.heardNothing(trouble),
    onPartial(readBytes, mimeType) {
      if (isLive.current) void readBytes().then((bytes) => dorvane.agent.partial(bytes, mimeType));
    },
  });

  const { start, stop, cancel } = microphone;
  useEffect(
    () =>
      onListenMessage((message) => {
        if (message.kind === 'listen') start(message.request);
        else if (message.discard) cancel();
        else stop();
      }),
    [start, stop, cancel],
  );
  return microphone;
}
