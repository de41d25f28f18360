// The dictation road without its page: the test plays the bar's recorder, the provider says what was heard, and the
// Windows helper's peer is the desktop.
import { readData } from '../../../src/main/core/store/data/data-file.ts';
import { setSettings } from '../../../src/main/core/store/settings.ts';
import { applyLanguageScripts } from '../../../src/main/speech/transcription/language/language-scripts.ts';
import { startDictation, stopDictation } from '../../../src/main/dictation/session/start-stop.ts';
import { createPillWindow } from '../../../src/main/shell/panels/bar/bar-window.ts';
import type { TranscriptEntry } from '../../../src/shared/data/transcript.ts';
import { fillPlaceholders, type Sayable } from '../../../src/shared/language/said.ts';
import type { SettingsPatch } from '../../../src/shared/settings/settings.ts';
import type { FakeWindow } from '../fake-host/fake-window.ts';
import type { HelperPeer } from '../helper-peer/helper-peer.ts';
import type { TestApi } from '../local-api/install.ts';
import type { ScriptedReply } from '../local-api/scripted-reply.ts';

export const AUDIO_TYPE = 'audio/webm';

/** Audio of that length at the bar's bit rate. Every byte is `label`, by which a provider can tell pieces apart. */
export function audioOf(durationMs: number, label = 7): Uint8Array {
  return new Uint8Array(durationMs * 3).fill(label);
}

/**
 * A paste keeps its distance from the last one, as the other program may still be reading the clipboard. Ours has read it
 * when a dictation ends, so the clock goes on by as much, and sixty sentences don't take a minute.
 */
const PASTE_IS_READ_MS = 1000;
const now = performance.now.bind(performance);
let passedMs = 0;
performance.now = () => now() + passedMs;

export class DictationRoad {
  readonly api: TestApi;
  readonly peer: HelperPeer;
  /** The bar's window, which remembers what it was sent. */
  readonly bar: FakeWindow;
  /** The calls that the bar's page makes. */
  readonly recording;
  /** What was on the clipboard at each paste keystroke. */
  readonly pasted: string[] = [];

  constructor(api: TestApi, peer: HelperPeer) {
    this.api = api;
    this.peer = peer;
    createPillWindow();
    const bar = api.host.windows.named('pill');
    if (!bar) throw new Error('The bar has no window.');
    this.bar = bar;
    this.recording = api.host.openPage(bar).recording;
    peer.always('pasteinto', async () => {
      this.pasted.push(await api.host.clipboard.readText());
      return { ok: true };
    });
    this.configure({ transcription: 'cloud' });
  }

  configure(settings: SettingsPatch): void {
    setSettings(settings);
    applyLanguageScripts();
  }

  /** `start` is what the user's key sets off. */
  async begin(start = startDictation): Promise<void> {
    start();
    await this.recording.setActive(true);
  }

  /** Lets go of the key, and hands in what `stop` is given: by default five seconds, whole. */
  async finish(...stop: Parameters<typeof this.recording.stop> | []): Promise<TranscriptEntry | undefined> {
    stopDictation();
    const entry = await (stop.length === 0
      ? this.recording.stop(audioOf(5000), AUDIO_TYPE, 5000)
      : this.recording.stop(...stop));
    await this.recording.setActive(false);
    passedMs += PASTE_IS_READ_MS;
    return entry;
  }

  /** A whole dictation, of which the recogniser answers `heard`. */
  async dictate(heard: string | ScriptedReply, start?: () => void): Promise<TranscriptEntry | undefined> {
    this.api.provider.speech.always(heard);
    await this.begin(start);
    return this.finish();
  }

  notices(): string[] {
    return this.bar.payloads('transcript:notice').map((notice) => fillPlaceholders(notice as Sayable));
  }

  /** What the bar says was done in place of typing. */
  outcomes(): string[] {
    const finals = this.bar.sent.filter(({ channel }) => channel === 'transcript:final');
    return finals.flatMap(({ args }) => (args[1] ? fillPlaceholders(args[1] as Sayable) : []));
  }

  history(): TranscriptEntry[] {
    return readData().transcripts;
  }
}
