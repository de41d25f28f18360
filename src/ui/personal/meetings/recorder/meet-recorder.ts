// Records both sides of a meeting, the user's microphone and what the computer plays, and hands over each piece.
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { oneAtATime } from '../../../../shared/basics/in-turn.ts';
import type { MeetChannel } from '../../../../shared/meetings/segments.ts';
import { decodeToPcm16k } from '../../../dictation/bar/recorder/local-decoding.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { phrase } from '../../../kit/language/phrase.ts';
import { openVoiceMicrophone, stopTracks, waitForMicrophone } from '../../../kit/sound/microphone.ts';
import { captureSystemAudio } from '../../../kit/sound/system-sound.ts';
import { ChannelRecorder, type RecordedPiece } from './channel-recorder.ts';
import type { RecorderRequest } from './recorder-requests.ts';

const TICK_MS = 100;
const NO_MICROPHONE = 'The microphone is not available';

export interface RecorderState {
  running: boolean;
  systemAudio: boolean;
  error: string;
  mic: number;
  system: number;
}

const AT_REST: RecorderState = { running: false, systemAudio: false, error: '', mic: 0, system: 0 };

/** Null where there is none: the meeting is then recorded from the microphone alone. */
async function openSystemAudio(): Promise<MediaStream | null> {
  try {
    const stream = await captureSystemAudio();
    if (stream.getAudioTracks().length > 0) return stream;
    stopTracks(stream);
  } catch (error) {
    console.warn('[recorder] system audio unavailable:', error);
  }
  return null;
}

async function deliver({ channel, tape, offsetMs, durationMs }: RecordedPiece): Promise<void> {
  try {
    const audio = await tape.bytes();
    const samples = await decodeToPcm16k(audio, `the ${channel} chunk`);
    await dorvane.meet.chunk(audio, tape.mimeType, channel, offsetMs, durationMs, samples);
  } catch (error) {
    console.error(`[recorder] the ${channel} chunk could not be delivered:`, error);
  }
}

export class MeetRecorder {
  readonly changed = new Emitter();
  /** A start that follows a stop waits for it, and a stop for the pieces that are on their way. */
  readonly #inTurn = oneAtATime();
  readonly #deliveries = new Set<Promise<void>>();
  #channels: ChannelRecorder[] = [];
  #clock = () => 0;
  #ticking: number | undefined;
  /** Of a microphone, after the first was lost. Aborted when the recording ends. */
  #search = new AbortController();
  #state = AT_REST;

  readonly state = () => this.#state;

  readonly take = (request: RecorderRequest): void => {
    void this.#inTurn(() => (request.kind === 'start' ? this.#start(request) : this.#stop()));
  };

  readonly release = (): void => {
    clearInterval(this.#ticking);
    this.#search.abort();
    for (const channel of this.#channels.splice(0)) channel.release();
  };

  #show(state: Partial<RecorderState>): void {
    this.#state = { ...this.#state, ...state };
    this.changed.emit();
  }

  async #start({ clock, only }: Extract<RecorderRequest, { kind: 'start' }>): Promise<void> {
    if (this.#channels.length > 0) return;
    this.#clock = clock;
    let microphone: MediaStream;
    try {
      microphone = await openVoiceMicrophone();
    } catch (error) {
      console.error('[recorder] microphone unavailable:', error);
      return this.#fail(NO_MICROPHONE);
    }
    const call = only ? null : await openSystemAudio();
    const lost = [this.#record('mic', microphone), call && this.#record('system', call)];
    if (this.#channels.length === 0) return this.#fail(NO_MICROPHONE);

    const systemAudio = this.#channels.some(({ channel }) => channel === 'system');
    this.#ticking = window.setInterval(() => this.#tick(), TICK_MS);
    this.#show({ ...AT_REST, running: true, systemAudio });
    if (!systemAudio && !only)
      console.warn("[recorder] recording the microphone only — nobody else's audio will be transcribed");
    await dorvane.meet.captureStarted(systemAudio);
    if (lost[0] === 'mic') await this.#goOnWithout('mic');
  }

  /** Answers the channel when it cannot be recorded. */
  #record(channel: MeetChannel, stream: MediaStream): MeetChannel | null {
    try {
      const recorder = new ChannelRecorder(channel, stream, this.#clock, () => {
        void this.#inTurn(() => this.#lose(recorder));
      });
      this.#channels.push(recorder);
      return null;
    } catch (error) {
      console.error(`[recorder] could not start the ${channel} recorder:`, error);
      stopTracks(stream);
      return channel;
    }
  }

  async #fail(message: string): Promise<void> {
    // A microphone that appears now has no recording to join.
    this.#search.abort();
    this.#show({ ...AT_REST, error: message });
    await dorvane.meet.captureFailed(message);
  }

  #tick(): void {
    for (const channel of this.#channels) {
      channel.listen();
      if (channel.isDue()) this.#handOver(channel.cut(true));
    }
    const levelOf = (name: MeetChannel) => this.#channels.find(({ channel }) => channel === name)?.level ?? 0;
    this.#show({ mic: levelOf('mic'), system: levelOf('system') });
  }

  #handOver(cut: Promise<RecordedPiece | null>): void {
    const delivery = cut
      .then((piece) => piece && deliver(piece))
      .then(
        () => undefined,
        (error: unknown) => console.error('[recorder] a piece was lost:', error),
      );
    this.#deliveries.add(delivery);
    void delivery.finally(() => this.#deliveries.delete(delivery));
  }

  /** Its device is gone. What it recorded until then is handed over. */
  async #lose(lost: ChannelRecorder): Promise<void> {
    if (!this.#channels.includes(lost)) return;
    this.#channels = this.#channels.filter((channel) => channel !== lost);
    this.#handOver(lost.cut(false));
    lost.release();
    // The computer mostly has another, such as its own under a headset that was unplugged.
    if (lost.channel === 'mic' && (await this.#recordAnother(await openVoiceMicrophone().catch(() => null))))
      return;
    if (this.#channels.length > 0) return this.#goOnWithout(lost.channel);
    clearInterval(this.#ticking);
    await Promise.all(this.#deliveries);
    await this.#fail(phrase('The microphone was disconnected.'));
  }

  async #recordAnother(microphone: MediaStream | null): Promise<boolean> {
    if (!microphone || this.#record('mic', microphone)) return false;
    await dorvane.meet.captureBack();
    return true;
  }

  /** Of the two sides, the other goes on. A microphone that appears later joins it. */
  async #goOnWithout(channel: MeetChannel): Promise<void> {
    await dorvane.meet.captureLost(channel);
    if (channel !== 'mic') return;
    this.#search = new AbortController();
    const { signal } = this.#search;
    void waitForMicrophone(openVoiceMicrophone, signal).then((microphone) =>
      this.#inTurn(async () => {
        if (signal.aborted) stopTracks(microphone);
        else await this.#recordAnother(microphone);
      }),
    );
  }

  async #stop(): Promise<void> {
    this.#search.abort();
    if (this.#channels.length > 0) {
      const askedAt = Date.now();
      clearInterval(this.#ticking);
      const channels = this.#channels.splice(0);
      const pieces = await Promise.all(channels.map((channel) => channel.cut(false)));
      for (const channel of channels) channel.release();
      console.info(`[recorder] microphone released ${Date.now() - askedAt}ms after stop`);
      this.#show(AT_REST);
      for (const piece of pieces) if (piece) await deliver(piece);
    }
    await Promise.all(this.#deliveries);
    await dorvane.meet.captureStopped();
  }
}
