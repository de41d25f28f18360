// The end of a two-hour meeting: its voices, its speakers and its Wrap. And its live transcript.
import { type CaptionLine } from '../../src/main/personal/meetings/captions/caption-lines.ts';
import { liveTranscript } from '../../src/main/personal/meetings/session/live-transcript.ts';
import { createLiveMeeting } from '../../src/main/personal/meetings/session/live-meeting.ts';
import { updateState } from '../../src/main/personal/meetings/session/state.ts';
import { noCall } from '../../src/main/personal/meetings/calls/detect-call.ts';
import {
  nameSpeakers,
  type TranscriptToName,
} from '../../src/main/personal/meetings/speakers/name-speakers.ts';
import {
  clusterChannel,
  nameTranscript,
  stopSpeakersWorker,
} from '../../src/main/personal/meetings/speakers/speakers-worker.ts';
import { saveWrap } from '../../src/main/personal/meetings/store/meetings.ts';
import { fbank } from '../../src/main/personal/meetings/voices/analysis/fbank.ts';
import {
  FRAMES_PER_WINDOW,
  LOCAL_SPEAKERS,
} from '../../src/main/personal/meetings/voices/analysis/windows.ts';
import { l2normalise } from '../../src/main/personal/meetings/voices/clustering/vectors.ts';
import type { AnalysedWindow, ChannelVoices } from '../../src/main/personal/meetings/voices/records.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { lineAt, participant, wrapOf } from '../../test/support/meetings/wraps.ts';
import { type Figure, longestHold, median, timeRuns } from '../measure.ts';

const HOURS_MS = 2 * 3600 * 1000;
const STEP_MS = 2500;
const UTTERANCE_MS = 3600;
const PEOPLE = 4;
const SEGMENTS = 2000;
const CAPTIONS = 6000;
const HOLD_GOAL_MS = 50;
const FRAME_MS = 16.875;

const noise = () => Math.random() + Math.random() + Math.random() - 1.5;

function voiceNear(voice: Float32Array | null, distance: number): Float32Array {
  const other = l2normalise(Float32Array.from({ length: 256 }, noise));
  return voice ? l2normalise(voice.map((value, at) => value + distance * other[at]!)) : other;
}

/** Four people take turns. Each moment is heard by four windows, which nearly agree on its voice. */
function twoHours(): AnalysedWindow[] {
  const people = Array.from({ length: PEOPLE }, () => voiceNear(null, 0));
  const utterances = Array.from({ length: HOURS_MS / UTTERANCE_MS }, (_, at) => ({
    start: at * UTTERANCE_MS,
    end: at * UTTERANCE_MS + 2900,
    voice: voiceNear(people[Math.floor(at / 3) % PEOPLE]!, 0.7),
  }));
  return Array.from({ length: HOURS_MS / STEP_MS }, (_, index) => {
    const startMs = index * STEP_MS;
    const activity = new Uint8Array(FRAMES_PER_WINDOW * LOCAL_SPEAKERS);
    const frameAt = (ms: number) =>
      Math.min(FRAMES_PER_WINDOW, Math.max(0, Math.round((ms - startMs) / FRAME_MS)));
    const runs = utterances
      .filter(({ start, end }) => frameAt(end) - frameAt(start) > 20)
      .map(({ start, end, voice }) => {
        const [from, to] = [frameAt(start), frameAt(end)];
        for (let frame = from; frame < to; frame++) activity[frame * LOCAL_SPEAKERS] = 1;
        return { speaker: 0, from, to, embedding: voiceNear(voice, 0.3), embeddedMs: (to - from) * FRAME_MS };
      });
    return { channel: 'system', startMs, validFrames: FRAMES_PER_WINDOW, activity, runs };
  });
}

const WORDS =
  'we have to talk about the money for the new school building before the end of the summer'.split(' ');
const sentence = () =>
  Array.from({ length: 12 }, () => WORDS[Math.floor(Math.random() * WORDS.length)]).join(' ');

function transcript(system: ChannelVoices): TranscriptToName {
  const names = ['Ana Ruiz', 'Ben Ito', 'Cleo Park', 'Dana Lee'];
  const every = (count: number, at: number) => (at * HOURS_MS) / count;
  const captions: CaptionLine[] = Array.from({ length: CAPTIONS }, (_, at) => ({
    id: `${at}`,
    speaker: names[Math.floor(at / 9) % PEOPLE]!,
    self: false,
    text: sentence(),
    start: every(CAPTIONS, at),
    end: every(CAPTIONS, at) + 1100,
  }));
  const segments = Array.from({ length: SEGMENTS }, (_, at) =>
    lineAt(every(SEGMENTS, at), every(SEGMENTS, at) + 3000, sentence(), {
      id: `s${at}`,
      channel: at % 3 === 0 ? 'mic' : 'system',
    }),
  );
  const spans = names.flatMap((name, who) =>
    Array.from({ length: 500 }, (_, at) => {
      const start = every(500, at) + who * 3600;
      return { name, start, end: start + 3500, source: 'active-speaker' as const };
    }),
  );
  return {
    segments,
    captions,
    context: {
      mic: null,
      system,
      spans,
      roster: names.map((name) => participant(name)),
      selfName: 'Sam',
      selfPersonId: 'self',
      self: null,
    },
  };
}

export default async function meetings(): Promise<Figure[]> {
  const { remove } = installFakeHost();
  try {
    const minute = Float32Array.from({ length: 16_000 * 60 }, noise);
    const features = await timeRuns(5, () => fbank(minute));

    const windows = twoHours();
    const startedAt = performance.now();
    let voices: ChannelVoices | null = null;
    const clusterHold = await longestHold(async () => (voices = await clusterChannel(windows)));
    const clustering = performance.now() - startedAt;
    if (!voices) throw new Error('no voice was found');

    const long = transcript(voices);
    const firstNaming = performance.now();
    nameSpeakers(long);
    const first = performance.now() - firstNaming;
    const naming = await timeRuns(20, () => nameSpeakers(long));
    const namingHold = await longestHold(() => nameTranscript(long));
    const { segments } = await nameTranscript(long);

    const live = createLiveMeeting({
      title: 'Weekly',
      call: noCall(),
      startedBy: 'user',
      unscheduled: false,
      roster: [],
      languageOverride: null,
      calendarState: 'off',
      helper: 'n/a',
    });
    live.segments = long.segments;
    for (const line of long.captions) live.captions.set(line.id, line);
    updateState({ live, phase: 'recording' });
    const liveHold = await longestHold(liveTranscript);
    const ticks = await timeRuns(50, liveTranscript);

    const saving = await timeRuns(10, () => saveWrap(wrapOf({ segments })));
    const ms = { unit: 'ms' };
    return [
      { name: 'features of a minute of sound', value: median(features), ...ms, goal: 300 },
      { name: 'voices of two hours', value: clustering, ...ms, goal: 4000 },
      { name: 'voices of two hours: longest hold', value: clusterHold, ...ms, goal: HOLD_GOAL_MS },
      { name: 'speakers of 2,000 lines and 6,000 captions', value: median(naming), ...ms, goal: 40 },
      { name: 'the same for the first time', value: first, ...ms },
      { name: 'the same in its worker: longest hold', value: namingHold, ...ms, goal: HOLD_GOAL_MS },
      { name: 'live transcript, changed: longest hold', value: liveHold, ...ms, goal: HOLD_GOAL_MS },
      { name: 'live transcript, unchanged', value: median(ticks), ...ms, goal: 2 },
      { name: 'saving the Wrap', value: median(saving), ...ms, goal: HOLD_GOAL_MS },
    ];
  } finally {
    stopSpeakersWorker();
    remove();
  }
}
