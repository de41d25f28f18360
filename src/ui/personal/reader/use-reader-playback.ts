// Plays the reader's clips as they come, and reports each that has ended, which is what moves the reading on.
import { useEffect, useState, useSyncExternalStore } from 'react';
import type { PlaybackCommand } from '../../../shared/agent/listening.ts';
import { Emitter, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { type Sayable } from '../../../shared/language/said.ts';
import type { ReaderClip, ReaderState, ReadingPosition } from '../../../shared/reader/reader.ts';
import { dorvane } from '../../kit/bridge.ts';
import { phrase } from '../../kit/language/phrase.ts';
import { VoiceAudio } from '../../kit/sound/voice-audio.ts';

const BLOCKED = phrase(
  'Click anywhere in the window, then press play — the browser blocked the first sound.',
);

interface PlaybackView {
  /** Undefined until the first answer; null while no book is open. */
  reader: ReaderState | null | undefined;
  at: ReadingPosition | undefined;
  paused: boolean;
  rate: number;
  /** In English. */
  error: Sayable;
  /** How far the voice is that has to be fetched or loaded before it can read; in English. */
  waitsFor: Sayable;
}

class ReaderPlayer {
  readonly changed = new Emitter();
  #view: PlaybackView = { reader: undefined, at: undefined, paused: false, rate: 1, error: '', waitsFor: '' };
  #clip: ReadingPosition | undefined;
  readonly #audio = new VoiceAudio({
    onEnd: () => this.#finish(),
    onFailure: (error) => this.#fail(error),
  });

  readonly view = () => this.#view;
  readonly clearError = () => this.#show({ error: '' });

  /** Gives the function that ends it, and with it the reading: nobody would hear it. */
  follow(): Unsubscribe {
    const subscriptions = [
      dorvane.read.onClip((clip) => this.#play(clip)),
      dorvane.read.onState((reader) => this.#showReader(reader)),
      dorvane.read.onPosition((at) => this.#show({ at })),
      dorvane.read.onPlayback((command) => this.#obey(command)),
      dorvane.read.onDone(() => this.#show({ paused: false })),
      dorvane.read.onError((error) => this.#show({ error, waitsFor: '' })),
      dorvane.agent.onVoiceProgress((text) => this.#hearOfVoice(text)),
    ];
    dorvane.read.state().then(
      (reader) => this.#showReader(reader),
      () => this.#showReader(null),
    );
    return () => {
      for (const unsubscribe of subscriptions) unsubscribe();
      this.#halt();
      dorvane.wake.audible(0);
      if (this.#view.reader?.reading) dorvane.read.pause().catch(() => undefined);
    };
  }

  #show(patch: Partial<PlaybackView>): void {
    this.#view = { ...this.#view, ...patch };
    this.changed.emit();
  }

  #showReader(reader: ReaderState | null): void {
    this.#show({ reader, at: reader?.at });
    if (reader) this.#applyRate(reader.speed);
    else this.#halt();
  }

  /** The agent's own voice is fetched in the same way, and is no matter of the reader's. */
  #hearOfVoice(waitsFor: Sayable): void {
    if (this.#view.reader?.reading && !this.#clip) this.#show({ waitsFor });
  }

  #applyRate(rate: number): void {
    this.#audio.setRate(rate);
    this.#show({ rate });
  }

  #play({ page, piece, wav }: ReaderClip): void {
    this.#clip = { page, piece };
    this.#show({ at: this.#clip, paused: false, error: '', waitsFor: '' });
    this.#audio.playClip(wav);
  }

  #finish(): void {
    const clip = this.#clip;
    this.#clip = undefined;
    if (clip) dorvane.read.finished(clip.page, clip.piece).catch(() => undefined);
  }

  #fail(error: unknown): void {
    if (error instanceof DOMException && error.name === 'NotAllowedError') {
      console.warn('[read] could not start a clip:', error);
      return this.#show({ error: BLOCKED });
    }
    console.warn('[read] a clip could not be played; skipping it');
    this.#finish();
  }

  #halt(): void {
    this.#clip = undefined;
    this.#audio.stop();
    this.#show({ paused: false, waitsFor: '' });
  }

  #obey(command: PlaybackCommand): void {
    if (command.type === 'rate') this.#applyRate(command.value);
    else if (command.type === 'stop') this.#halt();
    else if (command.type === 'pause') {
      this.#audio.pause();
      this.#show({ paused: true, waitsFor: '' });
    } else if (command.type === 'resume' && this.#clip) {
      this.#audio.play();
      this.#show({ paused: false, error: '' });
    }
  }
}

export function useReaderPlayback() {
  const [player] = useState(() => new ReaderPlayer());
  const view = useSyncExternalStore(player.changed.on, player.view);
  useEffect(() => player.follow(), [player]);
  return { ...view, clearError: player.clearError };
}

export type ReaderPlayback = ReturnType<typeof useReaderPlayback>;
