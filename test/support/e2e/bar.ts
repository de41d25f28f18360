// The real bar page with the test in the main process's place: it sends the messages and collects the audio.
import type { Page } from '@playwright/test';
import type { DictationPurpose } from '../../../src/shared/panels/bar.ts';
import { until } from './processes.ts';
import type { RunningApp } from './running-app.ts';
import { scriptBridge } from './scripted-bridge.ts';

export interface Upload {
  kind: 'piece' | 'pause read' | 'final';
  audio: Buffer;
  index?: number;
  hardCut?: boolean;
  overlapMs?: number;
  language?: string;
  sampleCount?: number;
}

const SCRIPT = `
  const { recording } = dorvane;
  const listeners = {};
  for (const member of Object.keys(recording).filter((name) => name.startsWith('on'))) {
    const subscribed = (listeners[member] = new Set());
    recording[member] = (listener) => (subscribed.add(listener), () => subscribed.delete(listener));
  }
  window.tellBar = (member, value) => listeners[member].forEach((listener) => listener(value));

  window.uploads = [];
  const keep = (audio, samples, facts) => uploads.push({ audio: [...audio], sampleCount: samples?.length, ...facts });
  recording.chunk = async (id, index, audio, type, ms, hardCut, samples, overlapMs, speculative) =>
    keep(audio, samples, { kind: speculative ? 'pause read' : 'piece', index, hardCut, overlapMs }) > 0;
  recording.stop = async (audio, type, ms, live, id, index, hardCut, language, samples) =>
    void keep(audio, samples, { kind: 'final', index, hardCut, language });
  recording.setActive = async (active) => void (window.recordingSince = active ? performance.now() : 0);
  recording.cancel = async () => {};

  const addModule = AudioWorklet.prototype.addModule;
  AudioWorklet.prototype.addModule = function (url) {
    return addModule.call(this, url).then(() => (window.autoGainLoaded = true));
  };

  window.microphones = [];
  const open = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
  navigator.mediaDevices.getUserMedia = async (wanted) => {
    if (window.microphoneFailure) throw new DOMException('', window.microphoneFailure);
    const askedAt = performance.now();
    const microphone = await open({ audio: { ...wanted.audio, ...window.microphoneOptions } });
    window.openingMs = performance.now() - askedAt;
    microphones.push(microphone);
    return microphone;
  };`;

export class ScriptedBar {
  readonly page: Page;

  private constructor(page: Page) {
    this.page = page;
  }

  static async of(app: RunningApp): Promise<ScriptedBar> {
    const bar = new ScriptedBar(await app.page('pill'));
    // A reload would be cut short by the window's own first load.
    await bar.shows('idle');
    await scriptBridge(bar.page, SCRIPT);
    await bar.shows('idle');
    await until('the auto-gain module', () => bar.page.evaluate('window.autoGainLoaded'));
    return bar;
  }

  /** `member` is a subscription of `dorvane.recording`, such as "onPushStart". */
  async tell(member: string, value?: unknown): Promise<void> {
    await this.page.evaluate(`tellBar('${member}', ${JSON.stringify(value)})`);
  }

  shows(view: string): Promise<void> {
    return this.page.locator(`[data-state="${view}"]`).waitFor();
  }

  async startRecording(purpose?: DictationPurpose): Promise<void> {
    await this.tell('onPushStart', purpose);
    await until('the recorder to run', () => this.page.evaluate('window.recordingSince > 0'));
  }

  async stopRecording(): Promise<void> {
    await this.tell('onPushStop');
    await until('the dictation to end', () => this.page.evaluate('window.recordingSince === 0'));
  }

  /** Until the microphone has played that much of its file. */
  async hear(seconds: number): Promise<void> {
    const isOver = (ms: number) => {
      const since = Number(Reflect.get(window, 'recordingSince'));
      return since > 0 && performance.now() - since > ms;
    };
    await this.page.waitForFunction(isOver, seconds * 1000, { timeout: 60_000, polling: 50 });
  }

  openMicrophones(): Promise<number> {
    return this.page.evaluate<number>('microphones.filter((microphone) => microphone.active).length');
  }

  async uploads(): Promise<Upload[]> {
    const json = await this.page.evaluate<string>('JSON.stringify(uploads)');
    return JSON.parse(json, (key, value) => (key === 'audio' ? Buffer.from(value) : value));
  }
}
