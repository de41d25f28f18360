// The sound of one file, in WAV pieces for speech-to-text.
import { asNumber, asString } from '../../../../shared/basics/records.ts';
import { openReadingPage, type ReadingPage } from './reading-page.ts';

export class AudioSource {
  #page: ReadingPage | undefined;

  /** Gives the sound's length in milliseconds, 0 when there is none. */
  async open(path: string): Promise<number> {
    this.#page = await openReadingPage();
    return asNumber(await this.#page.ask('openSound', this.#page.grant(path)));
  }

  /** One channel of 16 kHz. */
  async wav(startMs: number, endMs: number): Promise<Buffer> {
    if (!this.#page) throw new Error('no audio has been opened');
    const piece = await this.#page.ask('cutSound', startMs, endMs);
    const parts: Buffer[] = [];
    for (;;) {
      const part = asString(await this.#page.ask('takeBytes', piece));
      if (!part) return Buffer.concat(parts);
      parts.push(Buffer.from(part, 'base64'));
    }
  }

  async close(): Promise<void> {
    await this.#page?.close();
    this.#page = undefined;
  }
}
