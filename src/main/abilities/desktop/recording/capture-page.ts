// The hidden page that holds the capture stream and its media recorder, and hands over what has been recorded.
import { asNumber, asRecord, asString } from '../../../../shared/basics/records.ts';
import { ScriptPage } from '../../../core/windows/script-page.ts';
import type { RecordingSource } from './source.ts';

/** How often the recorder closes a piece, and how often the pieces are fetched. */
export const DRAIN_MS = 1000;
const BITRATE = 4_500_000;
const LARGEST_VIDEO = { width: 2560, height: 1600 };
const MAX_FRAME_RATE = 30;
/** How long a start waits for the first frame, which takes seconds on a busy machine. */
const FIRST_FRAME_MS = 15_000;

const TYPES_WITH_SOUND = ['video/webm;codecs=vp9,opus', 'video/webm;codecs=vp8,opus', 'video/webm'];
const SILENT_TYPES = ['video/webm;codecs=vp9', 'video/webm;codecs=vp8', 'video/webm'];

const startScript = (video: object, wantsSound: boolean) => `(async () => {
  const capture = (sound) => navigator.mediaDevices.getUserMedia({
    audio: sound && { mandatory: { chromeMediaSource: 'desktop' } },
    video: { mandatory: ${JSON.stringify(video)} },
  });
  try {
    const stream = await (${wantsSound} ? capture(true).catch(() => capture(false)) : capture(false));
    const audio = stream.getAudioTracks().length > 0;
    const types = audio ? ${JSON.stringify(TYPES_WITH_SOUND)} : ${JSON.stringify(SILENT_TYPES)};
    const mimeType = types.find((type) => MediaRecorder.isTypeSupported(type));
    const recorder = new MediaRecorder(stream, { mimeType, videoBitsPerSecond: ${BITRATE} });
    const state = (window.__dorvane_rec = { recorder, stream, held: [], ended: false, error: '' });
    recorder.ondataavailable = ({ data }) => data.size > 0 && state.held.push(data);
    recorder.onerror = ({ error }) => (state.error = error?.message || 'the recorder failed');
    recorder.onstop = () => {
      state.ended = true;
      for (const track of stream.getTracks()) track.stop();
    };
    const [picture] = stream.getVideoTracks();
    picture.onended = () => recorder.state !== 'inactive' && recorder.stop();
    await new Promise((resolve) => {
      recorder.onstart = resolve;
      setTimeout(resolve, ${FIRST_FRAME_MS});
      recorder.start(${DRAIN_MS});
    });
    const { width, height } = picture.getSettings();
    return { ok: true, mimeType, audio, width, height };
  } catch (error) {
    return { ok: false, error: error?.message };
  }
})()`;

const TAKE_SCRIPT = `(async () => {
  const state = window.__dorvane_rec;
  if (!state) return null;
  const bytes = new Uint8Array(await new Blob(state.held.splice(0)).arrayBuffer());
  let binary = '';
  for (let at = 0; at < bytes.length; at += 0x8000) binary += String.fromCharCode(...bytes.subarray(at, at + 0x8000));
  return { data: btoa(binary), ended: state.ended && state.held.length === 0, error: state.error };
})()`;

const STOP_SCRIPT = `(() => {
  const recorder = window.__dorvane_rec?.recorder;
  if (recorder && recorder.state !== 'inactive') recorder.stop();
})()`;

export interface CaptureStarted {
  mimeType: string;
  /** Sound is really being recorded. */
  audio: boolean;
  width: number;
  height: number;
}

export class CapturePage {
  readonly #page = new ScriptPage('screen-recorder');

  /** Throws when the capture is refused. Sound that is refused is left out. */
  async start({ id, display }: RecordingSource, wantsSound: boolean): Promise<CaptureStarted> {
    await this.#page.load();
    const side = (name: 'width' | 'height') =>
      Math.min(LARGEST_VIDEO[name], Math.round(display.bounds[name] * display.scaleFactor));
    const video = {
      chromeMediaSource: 'desktop',
      chromeMediaSourceId: id,
      maxWidth: side('width'),
      maxHeight: side('height'),
      maxFrameRate: MAX_FRAME_RATE,
    };
    const { ok, error, mimeType, audio, width, height } = asRecord(
      await this.#page.run(startScript(video, wantsSound)),
    );
    if (ok !== true) throw new Error(asString(error) || 'the capture could not be started');
    return {
      mimeType: asString(mimeType),
      audio: audio === true,
      width: asNumber(width),
      height: asNumber(height),
    };
  }

  /** What has been recorded since the last call. `ended`: nothing more will come. */
  async take(): Promise<{ data: Buffer; ended: boolean; error: string }> {
    const { isCrashed } = this.#page;
    const lost = { ended: true, error: isCrashed ? 'its page crashed' : '' };
    const { data, ended, error } = asRecord(
      isCrashed || this.#page.isClosed ? lost : await this.#page.run(TAKE_SCRIPT),
    );
    return { data: Buffer.from(asString(data), 'base64'), ended: ended === true, error: asString(error) };
  }

  async stop(): Promise<void> {
    if (!this.#page.isClosed) await this.#page.run(STOP_SCRIPT).catch(() => {});
  }

  close(): void {
    this.#page.close();
  }
}
