// Plays a voice's clips through a gain stage, and tells the wake word for how long they can still be heard.
import { isAbortError } from '../../../shared/basics/errors.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { dorvane } from '../bridge.ts';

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

interface VoiceEvents {
  /** The clip is over. */
  onEnd(): void;
  /** It could not be played at all. */
  onFailure(error: unknown): void;
}

export class VoiceAudio {
  readonly #events: VoiceEvents;
  #element?: HTMLAudioElement;
  #amplifier?: { context: AudioContext; stage: GainNode };
  #volume = 1;
  #rate = 1;

  constructor(events: VoiceEvents) {
    this.#events = events;
  }

  /** `wav` is in Base64. */
  playClip(wav: string): void {
    this.#element ??= this.#createElement();
    this.#element.src = `data:audio/wav;base64,${wav}`;
    this.#element.playbackRate = this.#rate;
    this.#amplifier?.context.resume().catch(() => undefined);
    this.play();
  }

  play(): void {
    this.#element?.play().catch((error: unknown) => {
      // A pause or a stop that came before the clip had started.
      if (!isAbortError(error)) this.#events.onFailure(error);
    });
  }

  pause(): void {
    this.#element?.pause();
  }

  /** Forgets the clip. */
  stop(): void {
    this.#element?.pause();
    this.#element?.removeAttribute('src');
    this.#element?.load();
  }

  setRate(rate: number): void {
    this.#rate = rate;
    if (this.#element) this.#element.playbackRate = rate;
  }

  setVolume(volume: number): void {
    this.#volume = volume;
    const { context, stage } = this.#amplifier ?? {};
    if (context) stage?.gain.setTargetAtTime(VOICE_GAIN * volume, context.currentTime, GAIN_GLIDE_SECONDS);
  }

  #createElement(): HTMLAudioElement {
    const element = new Audio();
    element.preload = 'auto';
    for (const event of AUDIBLE_EVENTS)
      element.addEventListener(event, () => dorvane.wake.audible(audibleMs(element)));
    element.addEventListener('ended', this.#events.onEnd);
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
