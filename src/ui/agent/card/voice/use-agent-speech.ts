// Plays the agent's spoken replies clip by clip, and tells the wake word for how long they can still be heard.
import { useEffect, useState, useSyncExternalStore } from 'react';
import { speechRateOf, type PlaybackCommand } from '../../../../shared/agent/listening.ts';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { isAbortError } from '../../../../shared/basics/errors.ts';
import { asNumber } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { dorvane } from '../../../kit/bridge.ts';

const VOICE_GAIN = 1.12;
const GAIN_GLIDE_SECONDS = 0.02;
const UNKNOWN_LENGTH_MS = 1000;
const AUDIBLE_EVENTS = ['play', 'timeupdate', 'durationchange', 'ratechange', 'pause', 'ended', 'emptied'];

function audibleMs({ src, paused, ended, duration, currentTime, playbackRate }: HTMLAudioElement): number {
  if (!src || paused || ended) return 0;
  return Number.isFinite(duration)
    ? ((duration - currentTime) / playbackRate) * SECOND_MS
    : UNKNOWN_LENGTH_MS;
}

class SpeechPlayer {
  readonly changed = new Emitter();
  #state = { speaking: false, paused: false, rate: 1 };
  #volume = 1;
  /** Each is one WAV file in Base64. */
  #queue: string[] = [];
  #element?: HTMLAudioElement;
  #amplifier?: { context: AudioContext; stage: GainNode };

  readonly state = () => this.#state;

  readonly enqueue = (clip: string): void => {
    this.#queue.push(clip);
    if (!this.#state.speaking) this.#playNext();
  };

  readonly stop = (): void => {
    this.#queue = [];
    this.#element?.pause();
    this.#element?.removeAttribute('src');
    this.#element?.load();
    this.#show({ speaking: false, paused: false });
  };

  readonly togglePause = (): void => {
    const { speaking, paused } = this.#state;
    if (!speaking) return;
    this.#show({ paused: !paused });
    if (paused) this.#play();
    else this.#element?.pause();
  };

  readonly setRate = (wanted: unknown): void => {
    this.obey({ type: 'rate', value: speechRateOf(wanted) });
    dorvane.agent.setSpeechRate(this.#state.rate).catch(() => undefined);
  };

  readonly obey = (command: PlaybackCommand): void => {
    if (command.type === 'stop') this.stop();
    else if (command.type === 'rate') this.#applyRate(command.value);
    else if (command.type === 'volume') this.#applyVolume(command.value);
    else if (this.#state.paused === (command.type === 'resume')) this.togglePause();
  };

  #show(patch: Partial<ReturnType<SpeechPlayer['state']>>): void {
    this.#state = { ...this.#state, ...patch };
    this.changed.emit();
  }

  #applyRate(rate: number): void {
    this.#show({ rate });
    if (this.#element) this.#element.playbackRate = rate;
  }

  #applyVolume(volume: number): void {
    this.#volume = volume;
    const { context, stage } = this.#amplifier ?? {};
    if (context) stage?.gain.setTargetAtTime(VOICE_GAIN * volume, context.currentTime, GAIN_GLIDE_SECONDS);
  }

  #playNext(): void {
    const clip = this.#queue.shift();
    this.#show({ speaking: clip !== undefined, paused: false });
    if (clip === undefined) return;
    this.#element ??= this.#createElement();
    this.#element.src = `data:audio/wav;base64,${clip}`;
    this.#element.playbackRate = this.#state.rate;
    this.#amplifier?.context.resume().catch(() => undefined);
    this.#play();
  }

  #play(): void {
    this.#element?.play().catch((error: unknown) => {
      // A pause or a stop that came before the clip had started.
      if (isAbortError(error)) return;
      console.error('[speech] a clip could not be played:', error);
      this.#playNext();
    });
  }

  #createElement(): HTMLAudioElement {
    const element = new Audio();
    element.preload = 'auto';
    for (const event of AUDIBLE_EVENTS)
      element.addEventListener(event, () => dorvane.wake.audible(audibleMs(element)));
    element.addEventListener('ended', () => this.#playNext());
    try {
      const context = new AudioContext();
      const stage = new GainNode(context, { gain: VOICE_GAIN * this.#volume });
      context.createMediaElementSource(element).connect(stage).connect(context.destination);
      this.#amplifier = { context, stage };
    } catch (error) {
      console.warn('[speech] could not amplify the voice — playing it at source level:', error);
    }
    return element;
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
