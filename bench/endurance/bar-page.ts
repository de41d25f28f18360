// The bar's page without a browser: its real state machine on the bridge, and a microphone that says what it is told.
import type { Unsubscribe } from '../../src/shared/basics/emitter.ts';
import type { PageBridge } from '../../src/shared/bridge/contract.ts';
import { fillPlaceholders } from '../../src/shared/language/said.ts';
import { DictationRecorder } from '../../src/ui/dictation/bar/state/dictation-recorder.ts';
import type {
  Recording,
  RecordingEvents,
  RecordingOutcome,
} from '../../src/ui/dictation/bar/recorder/recording.ts';
import { AUDIO_TYPE } from '../../test/support/dictation/dictation-road.ts';
import type { FakeHost } from '../../test/support/fake-host/fake-host.ts';
import type { FakeWindow } from '../../test/support/fake-host/fake-window.ts';
import { audioFor, PIECE_MS } from './sentences.ts';

type Subscribe = (take: DictationRecorder['receive']) => Unsubscribe;

export class Microphone implements Recording {
  readonly sessionId = crypto.randomUUID();
  readonly #bridge: PageBridge;
  readonly #outcome = Promise.withResolvers<RecordingOutcome>();
  #index = 0;
  #unsent: Uint8Array = new Uint8Array();

  constructor(bridge: PageBridge) {
    this.#bridge = bridge;
  }

  run({ onRunning }: RecordingEvents): Promise<RecordingOutcome> {
    onRunning();
    return this.#outcome.promise;
  }

  /** A piece that is cut off and sent while the user goes on speaking. */
  async sayPiece(sentence: number): Promise<void> {
    await this.#send(audioFor(sentence), false);
    this.#index++;
  }

  async sayLast(sentence: number, thenPause: boolean): Promise<void> {
    const audio = audioFor(sentence);
    if (!(thenPause && (await this.#send(audio, true)))) this.#unsent = audio;
  }

  stop(): void {
    const audio = this.#unsent;
    this.#outcome.resolve({
      kind: 'speech',
      final: { audio, session: { id: this.sessionId, finalIndex: this.#index, hardCut: false } },
      whole: { mimeType: AUDIO_TYPE, durationMs: (this.#index + 1) * PIECE_MS, audio: async () => audio },
    });
  }

  drop = () => this.#outcome.resolve({ kind: 'dropped' });
  level = () => 0;

  #send(audio: Uint8Array, inPause: boolean): Promise<boolean> {
    const { chunk } = this.#bridge.recording;
    return chunk(this.sessionId, this.#index, audio, AUDIO_TYPE, PIECE_MS, false, undefined, 1000, inPause);
  }
}

export class BarPage {
  /** Absent from a crash until the program has loaded the page again. */
  recorder: DictationRecorder | undefined;
  /** That of the latest recording. */
  microphone: Microphone | undefined;
  readonly #window: FakeWindow;
  #unsubscribe: Unsubscribe | undefined;

  static async open(host: FakeHost, window: FakeWindow): Promise<BarPage> {
    const bridge = host.openPage(window);
    // A page's modules take the bridge from here as they load.
    Object.assign(globalThis, { dorvane: bridge });
    const { onBarMessage } = await import('../../src/ui/dictation/bar/state/bar-messages.ts');
    return new BarPage(window, bridge, onBarMessage);
  }

  private constructor(window: FakeWindow, bridge: PageBridge, subscribe: Subscribe) {
    this.#window = window;
    const mount = () => {
      this.recorder = new DictationRecorder({
        bridge,
        newRecording: () => (this.microphone = new Microphone(bridge)),
        samplesFor: async () => undefined,
        playCue() {},
        translate: fillPlaceholders,
        showsAtRest: () => true,
      });
      this.#unsubscribe = subscribe(this.recorder.receive);
    };
    mount();
    window.on('loaded', mount);
  }

  crash(): void {
    this.#unsubscribe?.();
    this.recorder?.dispose();
    this.recorder = undefined;
    this.#window.crash();
  }
}
