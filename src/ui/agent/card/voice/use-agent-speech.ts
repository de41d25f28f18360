// Plays the agent's spoken replies clip by clip, and tells the wake word for how long they can still be heard.
import { useEffect, useState, useSyncExternalStore } from 'react';
import { speechRateOf, type PlaybackCommand } from '../../../../shared/agent/listening.ts';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { asNumber } from '../../../../shared/basics/records.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { VoiceAudio } from '../../../kit/sound/voice-audio.ts';

class SpeechPlayer {
  readonly changed = new Emitter();
  #state = { speaking: false, paused: false, rate: 1 };
  /** Each is one WAV file in Base64. */
  #queue: string[] = [];
  readonly #audio = new VoiceAudio({
    onEnd: () => this.#playNext(),
    onFailure: (error) => {
      console.error('[speech] a clip could not be played:', error);
      this.#playNext();
    },
  });

  readonly state = () => this.#state;

  readonly enqueue = (clip: string): void => {
    this.#queue.push(clip);
    if (!this.#state.speaking) this.#playNext();
  };

  readonly stop = (): void => {
    this.#queue = [];
    this.#audio.stop();
    this.#show({ speaking: false, paused: false });
  };

  readonly togglePause = (): void => {
    const { speaking, paused } = this.#state;
    if (!speaking) return;
    this.#show({ paused: !paused });
    if (paused) this.#audio.play();
    else this.#audio.pause();
  };

  readonly setRate = (wanted: unknown): void => {
    this.obey({ type: 'rate', value: speechRateOf(wanted) });
    dorvane.agent.setSpeechRate(this.#state.rate).catch(() => undefined);
  };

  readonly obey = (command: PlaybackCommand): void => {
    if (command.type === 'stop') this.stop();
    else if (command.type === 'rate') this.#applyRate(command.value);
    else if (command.type === 'volume') this.#audio.setVolume(command.value);
    else if (this.#state.paused === (command.type === 'resume')) this.togglePause();
  };

  #show(patch: Partial<ReturnType<SpeechPlayer['state']>>): void {
    this.#state = { ...this.#state, ...patch };
    this.changed.emit();
  }

  #applyRate(rate: number): void {
    this.#show({ rate });
    this.#audio.setRate(rate);
  }

  #playNext(): void {
    const clip = this.#queue.shift();
    this.#show({ speaking: clip !== undefined, paused: false });
    if (clip === undefined) return;
    this.#audio.playClip(clip);
  }
}

export function useAgentSpeech() {
  const [player] = useState(() => new SpeechPlayer());
  const state = useSyncExternalStore(player.changed.on, player.state);

  useEffect(() => {
    dorvane.settings.get().then(
      ({ agentVoiceSpeed, agentVoiceVolume }) => {
        player.obey({ type: 'rate', value: speechRateOf(agentVoiceSpeed) });
        player.obey({ type: 'volume', value: asNumber(agentVoiceVolume, 1) });
      },
      () => undefined,
    );
    const subscriptions = [dorvane.agent.onAudio(player.enqueue), dorvane.agent.onPlayback(player.obey)];
    return () => {
      for (const unsubscribe of subscriptions) unsubscribe();
      player.stop();
      dorvane.wake.audible(0);
    };
  }, [player]);

  const { stop, togglePause, setRate } = player;
  return { ...state, stop, togglePause, setRate };
}

export type AgentSpeech = ReturnType<typeof useAgentSpeech>;
