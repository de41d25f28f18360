// The agent's microphone on the page: at most one recording at a time, and what the card shows of it.
import { useEffect, useState, useSyncExternalStore } from 'react';
import type { ListenRequest } from '../../../../shared/agent/listening.ts';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import { phrase } from '../../../kit/language/phrase.ts';
import { followSoundSettings, playEarcon } from '../../../kit/sound/cue-player.ts';
import { IDLE_LEVELS, VoiceRecording, type SpokenClip } from './voice-recording.ts';

export interface CaptureOwner {
  onAudio(clip: SpokenClip, replyTo: string | null): void;
  /** `trouble` says what was wrong with the microphone, if anything was. */
  onNothing(trouble: string): void;
  /** In a pause. The bytes are joined only for an owner that reads them. */
  onPartial?(readBytes: () => Promise<Uint8Array>, mimeType: string): void;
}

interface CaptureState {
  recording: boolean;
  heardSpeech: boolean;
  /** A silence does not end it: the key does, let go or, after a tap, pressed again. */
  byKey: boolean;
  /** The run that is being spoken to. */
  replyTo: string | null;
  /** For live mode, which listens on while it tells what became of the last words. */
  live: boolean;
  error: string;
}

/** Of a recording that was lost in the middle, as the card then shows the run that its words began. */
const TROUBLE_SHOWN_MS = 6 * SECOND_MS;

const IDLE: CaptureState = {
  recording: false,
  heardSpeech: false,
  byKey: false,
  replyTo: null,
  live: false,
  error: '',
};

class VoiceCapture {
  readonly changed = new Emitter();
  readonly #owner: CaptureOwner;
  #state = IDLE;
  #current: VoiceRecording | undefined;
  #troubleTimer: Timer | undefined;

  constructor(owner: CaptureOwner) {
    this.#owner = owner;
  }

  readonly state = () => this.#state;
  readonly levels = () => this.#current?.levels() ?? IDLE_LEVELS;
  readonly start = (request: ListenRequest) => void this.#open(request);
  readonly stop = () => void this.#end(false);
  readonly cancel = () => void this.#end(true, '');
  readonly release = () => {
    clearTimeout(this.#troubleTimer);
    this.#current?.release();
  };

  #show(state: CaptureState): void {
    this.#state = state;
    this.changed.emit();
  }

  async #open(request: ListenRequest): Promise<void> {
    if (this.#current) return;
    const recording = new VoiceRecording(request, {
      onSpeech: () => this.#show({ ...this.#state, heardSpeech: true }),
      onPause: (readBytes, mimeType) => this.#owner.onPartial?.(readBytes, mimeType),
      onEnd: (how) => void this.#end(how === 'give-up'),
      onLost: () => void this.#end(false, phrase('The microphone was disconnected')),
      onMuted: (muted) => {
        if (this.#current !== recording) return;
        this.#show({ ...this.#state, error: muted ? phrase('The microphone is muted') : '' });
        if (muted) playEarcon('error');
      },
    });
    this.#current = recording;
    clearTimeout(this.#troubleTimer);
    this.#show(IDLE);
    try {
      if (!(await recording.open())) return;
      const { mode, replyTo, live = false } = request;
      this.#show({ ...this.#state, recording: true, byKey: mode === 'hold', replyTo, live });
      playEarcon('wake');
    } catch (error) {
      recording.release();
      if (this.#current !== recording) return;
      this.#current = undefined;
      console.warn('[agent] could not open the microphone:', errorMessage(error));
      const isRefused = error instanceof DOMException && error.name === 'NotAllowedError';
      const trouble = isRefused
        ? phrase('Dorvane is not allowed to use the microphone')
        : phrase('The microphone is not available');
      this.#show({ ...IDLE, error: trouble });
      this.#owner.onNothing(trouble);
    }
  }

  /**
   * Also while the microphone is still opening: a key that came up that soon must not leave it open.
   * `trouble` is what was wrong with it.
   */
  async #end(cancelled: boolean, trouble = this.#state.error): Promise<void> {
    const recording = this.#current;
    if (!recording) return;
    const { replyTo } = this.#state;
    this.#current = undefined;
    this.#show({ ...IDLE, error: trouble });
    const clip = await recording.finish(cancelled);
    if (trouble || clip) playEarcon(trouble ? 'error' : 'heard');
    if (!clip) {
      // The next recording may have begun meanwhile.
      if (!this.#current) this.#owner.onNothing(trouble);
      return;
    }
    if (trouble && !this.#current) this.#troubleTimer = setTimeout(() => this.#show(IDLE), TROUBLE_SHOWN_MS);
    this.#owner.onAudio(clip, replyTo);
  }
}

export type Microphone = CaptureState & Pick<VoiceCapture, 'start' | 'stop' | 'cancel' | 'levels'>;

/** The owner that is given first holds for the component's life. */
export function useVoiceCapture(owner: CaptureOwner): Microphone {
  const [capture] = useState(() => new VoiceCapture(owner));
  const state = useSyncExternalStore(capture.changed.on, capture.state);
  useEffect(() => followSoundSettings(), []);
  useEffect(() => capture.release, [capture]);
  const { start, stop, cancel, levels } = capture;
  return { ...state, start, stop, cancel, levels };
}
