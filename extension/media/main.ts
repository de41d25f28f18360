// Put into a page with a video, besides the page script, once a command for media comes. Unlike that one it takes its
// time: it fetches, decodes and records within the page.
import { errorMessage } from '../../src/shared/basics/errors.ts';
import { fetchState, isHolding, startFetch, stopFetch, takeChunk } from './fetched-sound.ts';
import { videoWeight } from './find-video.ts';
import { lookAtClip } from './look-at-clip.ts';
import { type Range, SoundRecording } from './record-sound.ts';
import {
  captionsAsFetched,
  closePanel,
  openPanel,
  readPanel,
  readTrack,
  readTranscript,
} from './youtube-page.ts';

let recording: SoundRecording | undefined;

async function startRecording(range: Range) {
  recording?.stop();
  try {
    recording = await SoundRecording.start(range);
    return { started: true, ...recording.facts };
  } catch (error) {
    return { started: false, error: errorMessage(error) };
  }
}

function takeRecording() {
  if (!recording) throw new Error('the page has changed, and nothing is being recorded');
  return recording.take();
}

/** More than any video fills. */
const AT_WORK = 1e12;

/** For choosing the frame to work in. One that is at work already stays chosen. */
const weigh = () => (recording || isHolding() ? AT_WORK : videoWeight());

const MEDIA_ACTIONS = {
  weigh,
  lookAtClip,
  startFetch,
  fetchState,
  takeChunk,
  stopFetch,
  startRecording,
  takeRecording,
  stopRecording: () => recording?.stop(),
  readTrack,
  captionsAsFetched,
  readTranscript,
  openPanel,
  readPanel,
  closePanel,
};

export type MediaActions = typeof MEDIA_ACTIONS;

export interface MediaAnswer<Value = unknown> {
  value: Value;
  error?: string;
}

declare global {
  /** In the extension's own world of a frame. */
  var dorvaneMedia:
    | ((action: keyof MediaActions, argument: never) => Promise<Partial<MediaAnswer>>)
    | undefined;
}

globalThis.dorvaneMedia ??= async (action, argument) => {
  try {
    return { value: await MEDIA_ACTIONS[action](argument) };
  } catch (error) {
    return { error: errorMessage(error) };
  }
};
