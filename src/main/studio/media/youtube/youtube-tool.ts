// The tool that gives the agent the words of a YouTube video: read where YouTube has them, else listened to.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asNumber, asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { BROWSES } from '../../../abilities/browser/tools/page-command.ts';
import { ONLY_READS } from '../../../agent/reasoning/goal/coverage.ts';
import { num, str } from '../../../agent/tools/arguments.ts';
import { failed } from '../../../agent/tools/failure.ts';
import type { Tool, ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { groqTranscription } from '../../../core/routes/model-routes.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { LISTENING_LIMIT_MS } from '../recordings/transcribe-tool.ts';
import { clock, parseClock } from '../transcript/clock.ts';
import type { TranscriptSegment } from '../transcript/segments.ts';
import { closeTab, openTab, Outdated, pageActions, Stopped, tabInFront } from '../web/helper.ts';
import { KeptTranscripts } from '../web/kept.ts';
import {
  accountOf,
  AUTO_LISTEN_MS,
  listen,
  type Listened,
  MAX_LISTEN_MS,
  minutesToListen,
} from '../web/listen.ts';
import { languageCode } from './languages.ts';
import { locate } from './locate.ts';
import { readCaptions } from './read-captions.ts';
import { renderTranscript, type TranscriptView, type VideoFacts } from './render.ts';
import { captionTracks } from './tracks.ts';
import { watchAddress } from './video-link.ts';

const START_MS = 150 * SECOND_MS;

const OUTDATED =
  'the Dorvane extension in Chrome is older than this app and cannot read YouTube transcripts yet; Chrome updates it by itself. Until then: page.click the video\'s "Show transcript" button (under "…more" in the description), then page.sweep once to read the whole panel.';

const kept = new KeptTranscripts<{ facts: VideoFacts; segments: TranscriptSegment[] }>();

function viewOf(args: UnknownRecord): TranscriptView {
  const part = num(args.part, 0);
  const find = str(args.find).trim();
  return {
    ...(part > 0 && { part }),
    from: parseClock(args.from),
    to: parseClock(args.to),
    ...(find && { find }),
    timestamps: args.timestamps !== false,
  };
}

async function listenInOwnTab(
  videoId: string,
  fromMs: number,
  toMs: number,
  context: ToolContext,
): Promise<Listened> {
  if (!groqTranscription().key)
    return { segments: [], missing: [], error: 'transcribing the audio needs you signed in to Dorvane' };
  const earlier = (await tabInFront())?.tabId;
  const tabId = await openTab(watchAddress(videoId), true, context.signal);
  const page = pageActions('youtube.run', context.signal);
  const request = { page, tabId, earlier, fromMs, toMs, startLimitMs: START_MS, what: 'video' } as const;
  try {
    return await listen(request, context);
  } finally {
    await closeTab(tabId, earlier);
  }
}

type VideoBasics = Pick<VideoFacts, 'videoId' | 'title' | 'author' | 'lengthSeconds'>;

/** The last resort, for a video of which YouTube has no words. `reason` says so. */
async function fromItsSound(
  video: VideoBasics,
  reason: string,
  args: UnknownRecord,
  key: string,
  context: ToolContext,
): Promise<ToolResult> {
  const view = viewOf(args);
  const lengthMs = video.lengthSeconds * SECOND_MS;
  const fromMs = view.from ?? 0;
  const toMs = Math.min(view.to ?? lengthMs, lengthMs || Infinity, fromMs + MAX_LISTEN_MS);
  if (toMs <= fromMs)
    return failed(
      lengthMs > 0 && fromMs >= lengthMs
        ? `${reason} It is only ${clock(lengthMs)} long, so there is nothing to listen to from ${clock(fromMs)} on.`
        : `${reason} Its length is unknown, so there is nothing to listen to.`,
    );
  const minutes = minutesToListen(toMs - fromMs);
  if (toMs - fromMs > AUTO_LISTEN_MS && args.listen !== true) {
    return {
      ok: false,
      text: `NO_CAPTIONS: ${reason} Dorvane can transcribe it from its audio instead: it plays the video muted at double speed in a tab of its own, which takes about ${minutes} minutes for ${clock(fromMs)}–${clock(toMs)}. Tell the user, then call youtube.transcript again with "listen": true (and "from"/"to" for part of it).`,
    };
  }

  context.progress(said('No captions — listening to the video (about {n} min)', { n: minutes }));
  const listened = await listenInOwnTab(video.videoId, fromMs, toMs, context);
  const { segments, error } = listened;
  if (context.signal.aborted) return failed('stopped.');
  if (segments.length === 0) return failed(`${reason} Listening to it failed too: ${error}.`);

  const { note, heard } = accountOf(listened, { fromMs, toMs, durationMs: lengthMs });
  const facts: VideoFacts = {
    ...video,
    source: 'audio',
    languageName: 'language detected from the speech',
    auto: true,
    translated: false,
    note,
  };
  kept.remember(key, { facts, segments }, heard);
  return { ok: true, text: renderTranscript(facts, segments, { ...view, from: undefined, to: undefined }) };
}

async function readVideo(
  tabId: number,
  videoId: string,
  args: UnknownRecord,
  key: string,
  context: ToolContext,
): Promise<ToolResult> {
  context.progress(said("Reading the video's captions"));
  const page = pageActions('youtube.run', context.signal);
  const probe = await page(tabId, 'probe', { videoId, waitMs: 8000 });
  if (probe.found !== true) {
    const says = asString(probe.playability) && ` (YouTube says ${asString(probe.playability)})`;
    return failed(`the page in tab ${tabId} has no video player for ${videoId}${says}.`);
  }
  const video: VideoBasics = {
    videoId: asString(probe.videoId) || videoId,
    title: asString(probe.title),
    author: asString(probe.author),
    lengthSeconds: Math.max(0, asNumber(probe.lengthSeconds)),
  };
  if (probe.isLive === true) {
    return failed(
      `"${video.title}" is live or has not started; YouTube has no transcript of it until the stream ends.`,
    );
  }
  const list = captionTracks(probe.captions);
  const transcriptParams = asString(probe.transcriptParams);
  const request = { page, tabId, videoId, list, transcriptParams, language: languageIn(args) };
  const { segments, source, reasons } = await readCaptions(request, context);
  if (source) {
    const facts = { ...video, ...source };
    kept.remember(key, { facts, segments });
    return { ok: true, text: renderTranscript(facts, segments, viewOf(args)) };
  }
  if (context.signal.aborted) return failed('stopped.');
  const reason =
    list.tracks.length > 0
      ? `Its captions could not be read (${reasons.join('; ') || 'no answer'}).`
      : 'This video has no captions and no transcript on YouTube.';
  return fromItsSound(video, reason, args, key, context);
}

const languageIn = (args: UnknownRecord) => str(args.lang ?? args.language).trim();

async function transcript(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const location = await locate(args);
  if ('error' in location) return failed(location.error);
  const language = languageIn(args);
  const key = `${location.videoId}|${languageCode(language) || language.toLowerCase()}`;
  const view = viewOf(args);
  const isFurther = (view.part ?? 1) > 1 || view.find !== undefined;
  const known = kept.recall(key, { ...view, isFurther });
  if (known) return { ok: true, text: renderTranscript(known.facts, known.segments, view) };

  const { videoId } = location;
  if ('tabId' in location) return readVideo(location.tabId, videoId, args, key, context);
  context.progress(said('Opening the video'));
  const earlier = (await tabInFront())?.tabId;
  const tabId = await openTab(location.open, true, context.signal);
  try {
    return await readVideo(tabId, videoId, args, key, context);
  } finally {
    await closeTab(tabId, earlier);
  }
}

async function answering(work: () => Promise<ToolResult>): Promise<ToolResult> {
  try {
    return await work();
  } catch (error) {
    if (error instanceof Stopped) return failed('stopped.');
    return failed(error instanceof Outdated ? OUTDATED : errorMessage(error));
  }
}

export const youtubeTool: Tool = {
  name: 'youtube.transcript',
  summary: serverPrompt('tool.youtube.transcript', 1),
  args: '{} for the video in front, or { "url": "https://youtu.be/…", "lang": "en", "part": 2, "from": "12:00", "to": "20:00", "find": "price", "timestamps": false, "listen": true }',
  step: 'read what the video says',
  answers: 'content',
  words: 'read',
  counts: 'pagesRead',
  inTab: 'looks',
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'quiet-browser',
  tabScoped: true,
  timeoutMs: LISTENING_LIMIT_MS,
  paths: 'none',
  ...BROWSES,
  run: (args, context) => answering(() => transcript(args, context)),
};
