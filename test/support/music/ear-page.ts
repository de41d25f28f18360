// Plays the hidden page that listens for songs and decodes files, in tests without a browser.
import type { PageBridge } from '../../../src/shared/bridge/contract.ts';
import type { SongHeard } from '../../../src/shared/song/listening.ts';
import type { FakeHost } from '../fake-host/fake-host.ts';

const RATE = 16_000;
const CHUNK = RATE / 4;
const SILENCE = new Float32Array();

interface Heard {
  /** What the computer plays, and what the room sounds like. An error takes an ear's place. */
  loopback?: Float32Array | string;
  microphone?: Float32Array | string;
}

function channelOf(sound: Float32Array | string | undefined, samples: number) {
  if (typeof sound === 'string') return { pcm: SILENCE, level: 0, error: sound };
  return { pcm: (sound ?? new Float32Array(samples)).slice(0, samples), level: 0.1, track: 'live' as const };
}

export class EarPage {
  /** The ids of the captures that were asked for, and of those that were given up. */
  readonly listened: string[] = [];
  readonly cancelled: string[] = [];
  heard: Heard = {};
  /** Answers a file's bytes with its samples, or null for what is no sound. */
  decode: (bytes: Uint8Array) => Float32Array | null = () => null;

  /** Serves the page's window from the moment it is made. */
  constructor(host: FakeHost) {
    const create = host.windows.create.bind(host.windows);
    host.windows.create = (options) => {
      const created = create(options);
      if (options.name === 'song-listen') this.#serve(host.openPage(created).song);
      return created;
    };
  }

  #serve(song: PageBridge['song']): void {
    song.onListen((id, ms) => void this.#listen(song, id, ms));
    song.onCancel((id) => this.cancelled.push(id));
    song.onDecode((id, bytes) => {
      const samples = this.decode(bytes);
      song.decoded(id, samples, samples ? undefined : 'not a sound');
    });
  }

  /** Everything at once: a capture takes no time here, and its chunks come before its end. */
  async #listen(song: PageBridge['song'], id: string, ms: number): Promise<void> {
    this.listened.push(id);
    const samples = (ms / 1000) * RATE;
    const heard: SongHeard = {
      loopback: channelOf(this.heard.loopback, samples),
      microphone: channelOf(this.heard.microphone, samples),
      ms,
    };
    let at = 0;
    for (; at < samples; at += CHUNK) {
      for (const ear of ['loopback', 'microphone'] as const) {
        const chunk = heard[ear].pcm.slice(at, at + CHUNK);
        if (chunk.length > 0) song.chunk(id, ear, chunk);
      }
      await new Promise(setImmediate);
      if (this.cancelled.includes(id)) return;
    }
    for (const ear of ['loopback', 'microphone'] as const) heard[ear].pcm = heard[ear].pcm.slice(0, at);
    song.heard(id, heard);
  }
}
