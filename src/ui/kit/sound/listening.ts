// One stretch of listening to somebody, from asking for the microphone until the sound is at hand.
import { openVoiceMicrophone, stopTracks } from './microphone.ts';
import { Tape } from './tape.ts';

export interface Clip {
  audio: Uint8Array;
  mimeType: string;
}

export class Listening {
  #tape: Tape | undefined;
  #isOver = false;

  /** Null when it ended before anything was heard. Rejects without a microphone. */
  async record(): Promise<Clip | null> {
    const stream = await openVoiceMicrophone();
    try {
      if (this.#isOver) return null;
      const tape = new Tape(stream);
      this.#tape = tape;
      await tape.stopped;
      const audio = await tape.bytes();
      return audio.length > 0 ? { audio, mimeType: tape.mimeType } : null;
    } finally {
      stopTracks(stream);
    }
  }

  end(): void {
    this.#isOver = true;
    this.#tape?.stop();
  }
}
