// The tool that gives the agent the words of a clip on a social site, of a video file on the web, or of any page with a
// video. The clip's file is fetched within the page; where there is none, the clip is listened to.
import { existsSync } from 'node:fs';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asNumber, asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import type { OpenTab } from '../../../../shared/browser/tabs.ts';
import { said } from '../../../../shared/language/said.ts';
import { siteName } from '../../../../shared/media/sites.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { openTabs } from '../../../abilities/browser/bridge/open-tabs.ts';
import { BROWSES } from '../../../abilities/browser/tools/page-command.ts';
import { ONLY_READS } from '../../../agent/reasoning/goal/coverage.ts';
import { str, tabOf } from '../../../agent/tools/arguments.ts';
import { failed } from '../../../agent/tools/failure.ts';
import type { Tool, ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { groqTranscription } from '../../../core/routes/model-routes.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { missingText } from '../hearing/missing.ts';
import { LISTENING_LIMIT_MS } from '../recordings/transcribe-tool.ts';
import { clock, parseClock } from '../transcript/clock.ts';
import type { TranscriptSegment } from '../transcript/segments.ts';
import {
  bringToFront,
  checkAbort,
  closeTab,
  handBack,
  openTab,
  Outdated,
  type PageAction,
  pageActions,
  Stopped,
  tabInFront,
} from '../web/helper.ts';
import { KeptTranscripts } from '../web/kept.ts';
import {
  accountOf,
  AUTO_LISTEN_MS,
  listen,
  LISTEN_RATE,
  MAX_LISTEN_MS,
  minutesToListen,
} from '../web/listen.ts';
import { youtubeTool } from '../youtube/youtube-tool.ts';
import { fetchAudio, type FetchedSound, Untranscribed } from './fetch-sound.ts';
import { classifyLink, type ClipLink, mediaCandidates } from './links.ts';
import { type ClipFacts, type ClipView, renderClip } from './render.ts';

const PROBE_MS = 30 * SECOND_MS;
const START_MS = MINUTE_MS;
const MAX_TRIED = 3;

const SKILL = 'the clips.transcribe skill (skills.read {"id": "clips.transcribe"})';
const OUTDATED = `the Dorvane extension in Chrome is older than this app and cannot fetch clips yet; Chrome updates it by itself. HINT: until then follow ${SKILL} from its transcript-site route.`;

const kept = new KeptTranscripts<{ facts: ClipFacts; segments: TranscriptSegment[] }>();

/** A drive, the home folder, a share or a root. */
const STARTS_LIKE_PATH = /^(?:[a-z]:[\\/]|~|\\\\|\/)/i;

function isFile(link: string): boolean {
  return (
    !/^[a-z][a-z\d+.-]*:\/\//i.test(link) && (STARTS_LIKE_PATH.test(link) || existsSync(resolvePath(link)))
  );
}

/** One call of the tool: what it is about, and the tabs that it works in. */
interface Job {
  page: PageAction;
  link: ClipLink;
  view: ClipView;
  /** The agent's word on listening: undefined when it said nothing. */
  mayListen: boolean | undefined;
  /** The tab that the person had in front. */
  earlier: number | undefined;
  context: ToolContext;
  startedAt: number;
  /** Tabs to close at the end. */
  ownTabs: number[];
  /** Why the files that were tried gave no sound. */
  attempts: string[];
}

interface Post {
  title: string;
  caption: string;
  durationMs: number;
}

async function openOwnTab(job: Job): Promise<number> {
  const tabId = await openTab(job.link.url, false, job.context.signal);
  job.ownTabs.push(tabId);
  return tabId;
}

async function findVideo(tabId: number, { page, earlier, ownTabs, context }: Job): Promise<UnknownRecord> {
  context.progress(said('Finding the video on the page'));
  const probe = await page(tabId, 'probe', { waitMs: 10_000 }, PROBE_MS);
  if (probe.found === true || !ownTabs.includes(tabId)) return probe;
  // Some pages build their player only once they are looked at.
  await bringToFront(tabId);
  return page(tabId, 'probe', { waitMs: 8000 }, PROBE_MS).finally(() => handBack(tabId, earlier));
}

function notFound({ url, site }: ClipLink, probe: UnknownRecord): ToolResult {
  if (probe.login === true) {
    const name = siteName(site);
    return failed(
      `${name} shows a sign-in page instead of the post, so the video cannot be reached. HINT: ask the user to sign in to ${name} in Chrome, then call clip.transcribe again; if they have the file, use video.transcribe on it.`,
    );
  }
  const title = asString(probe.title) && ` ("${cutText(asString(probe.title), 120)}")`;
  return failed(
    `no video was found on ${url}${title}. The post may be private, deleted, a photo, or behind a sign-in. HINT: page.read the post to see what is there (its caption may hold the words); if the user has the file, use video.transcribe on it.`,
  );
}

function finishAudio(
  { link, view, startedAt }: Job,
  { title, caption }: Post,
  sound: FetchedSound,
): ToolResult {
  const { segments, durationMs, language, partial, missing } = sound;
  if (segments.length === 0) {
    const own = caption.trim() && ` The post's own caption: "${cutText(caption.trim(), 300)}".`;
    return failed(
      `the clip's audio (${clock(durationMs)} long) was transcribed but nothing was said in it — it may be music or silence.${own} HINT: tell the user; the caption is the only text the post has.`,
    );
  }
  const note = missingText(missing);
  const facts: ClipFacts = { ...link, title, caption, durationMs, source: 'audio', language, note };
  if (!partial && missing.length === 0) kept.remember(link.url, { facts, segments });
  return { ok: true, durationMs: Date.now() - startedAt, text: renderClip(facts, segments, view) };
}

/** Undefined when no file gave its sound. */
async function fromItsFile(
  tabId: number,
  probe: UnknownRecord,
  { page, context, view, attempts }: Job,
): Promise<FetchedSound | undefined> {
  for (const candidate of mediaCandidates(probe).slice(0, MAX_TRIED)) {
    try {
      return await fetchAudio(page, tabId, candidate, view, context);
    } catch (error) {
      if ([Outdated, Stopped, Untranscribed].some((kind) => error instanceof kind)) throw error;
      checkAbort(context.signal);
      const kind = candidate.kind === 'audio' ? 'audio-only' : 'video';
      attempts.push(`taking the audio from the ${kind} file (${candidate.via}): ${errorMessage(error)}`);
    }
  }
  return undefined;
}

/** The tab that plays the clip: never one of the person's. */
async function playingTab(tabId: number, job: Job): Promise<number> {
  if (job.ownTabs.includes(tabId)) return tabId;
  const own = await openOwnTab(job);
  await job.page(own, 'probe', { waitMs: 10_000 }, PROBE_MS).catch(() => {});
  return own;
}

async function byListening(tabId: number, post: Post, job: Job): Promise<ToolResult> {
  const { page, link, view, mayListen, earlier, context, startedAt, attempts } = job;
  const { fromMs } = view;
  const tried = attempts.length > 0 ? ` (${attempts.join('; ')})` : '';
  const knownEnd = view.toMs ?? (post.durationMs || undefined);
  const toMs = Math.min(knownEnd ?? Infinity, fromMs + MAX_LISTEN_MS);
  const length = knownEnd === undefined ? 0 : Math.max(0, toMs - fromMs);
  const minutes = minutesToListen(length);
  if (length > AUTO_LISTEN_MS && !mayListen) {
    return {
      ok: false,
      text: `LISTEN_NEEDED: the clip's audio cannot be taken from ${siteName(link.site)} directly${tried}. Dorvane can listen to it instead, playing it muted at double speed in a tab of its own, which takes about ${minutes} minutes for ${clock(fromMs)}–${clock(toMs)}. Tell the user, then call clip.transcribe again with "listen": true (and "from"/"to" for part of it).`,
    };
  }

  const playing = await playingTab(tabId, job);
  context.progress(
    length > 0
      ? said('Listening to the clip at {rate}x (about {n} min)', {
          rate: LISTEN_RATE,
          n: Math.max(1, minutes),
        })
      : said('Listening to the clip at {rate}x', { rate: LISTEN_RATE }),
  );
  const listened = await listen(
    { page, tabId: playing, earlier, fromMs, toMs, startLimitMs: START_MS, what: 'clip' },
    context,
  );
  checkAbort(context.signal);
  const { segments, error, language } = listened;
  if (segments.length === 0) {
    return failed(
      `the clip's audio could not be taken from the page${tried}, and listening to it failed too: ${error}. HINT: if it is music or has no speech, say so; otherwise use the clips.transcribe skill's other routes, or video.transcribe if the user has the file.`,
    );
  }

  const durationMs = post.durationMs || (listened.durationMs ?? 0);
  const { note, heard } = accountOf(listened, { fromMs, toMs: listened.toMs ?? toMs, durationMs });
  const facts: ClipFacts = {
    ...link,
    ...post,
    durationMs,
    source: 'listen',
    rate: LISTEN_RATE,
    language,
    note,
  };
  kept.remember(link.url, { facts, segments }, heard);
  const text = renderClip(facts, segments, { fromMs: 0, find: view.find });
  return { ok: true, durationMs: Date.now() - startedAt, text };
}

async function read(sourceTab: number | undefined, job: Job): Promise<ToolResult> {
  const { link, context, attempts, mayListen } = job;
  if (sourceTab === undefined)
    context.progress(said('Opening the clip on {site}', { site: siteName(link.site) }));
  const tabId = sourceTab ?? (await openOwnTab(job));
  checkAbort(context.signal);
  const probe = await findVideo(tabId, job);
  checkAbort(context.signal);
  if (probe.found !== true) return notFound(link, probe);
  const post = {
    title: asString(probe.title),
    caption: asString(probe.caption),
    durationMs: Math.max(0, Math.round(asNumber(probe.duration) * SECOND_MS)),
  };
  const sound = await fromItsFile(tabId, probe, job);
  if (sound) return finishAudio(job, post, sound);
  if (mayListen === false) {
    const why = attempts.join('; ') || 'it only exists as a stream';
    return failed(
      `the clip's audio could not be taken from the page (${why}). HINT: call again without "listen": false to have Dorvane listen to it at double speed.`,
    );
  }
  return byListening(tabId, post, job);
}

function failureOf(error: unknown, { context, attempts }: Job): ToolResult {
  if (error instanceof Outdated) return failed(OUTDATED);
  if (error instanceof Stopped || context.signal.aborted) return failed('stopped.');
  if (error instanceof Untranscribed) return failed(`${error.message}.`);
  const also = attempts.length > 0 ? ` (also tried: ${attempts.join('; ')})` : '';
  return failed(
    `${errorMessage(error)}${also}. HINT: check the link opens a video in Chrome; if not, use ${SKILL}.`,
  );
}

/** The tab that the agent named, when it is open, else the one in front. */
async function sourceOf(args: UnknownRecord, front: OpenTab | undefined): Promise<OpenTab | undefined> {
  const { tabId } = tabOf(args);
  if (tabId === undefined || tabId === front?.tabId) return front;
  return (await openTabs())?.find((tab) => tab.tabId === tabId) ?? front;
}

async function transcript(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const startedAt = Date.now();
  const given = [args.url, args.link, args.video].map((value) => str(value).trim()).find(Boolean) ?? '';
  if (given && isFile(given))
    return failed(
      `${given} is a file, not a link. HINT: use video.transcribe ${JSON.stringify({ path: given })}.`,
    );
  const front = await tabInFront();
  const source = given ? undefined : await sourceOf(args, front);
  const link = classifyLink(given || source?.url);
  if (!link) {
    return failed(
      given
        ? `"${given}" is not a web address. HINT: pass the clip's full link as "url".`
        : 'no link was given and the tab in front is not a web page with a video. HINT: pass the clip\'s link as "url" (tabs.list shows the open tabs).',
    );
  }
  if (link.site === 'youtube') {
    const { url: _url, ...others } = args;
    return youtubeTool.run(given ? { ...others, url: link.url } : others, context);
  }
  if (!groqTranscription().key) {
    return failed(
      'transcribing a clip needs you signed in to Dorvane. HINT: tell the user to sign in to Dorvane (its window, Account), then ask again.',
    );
  }

  const fromMs = parseClock(args.from) ?? 0;
  const toMs = parseClock(args.to);
  const find = str(args.find).trim();
  const view = { fromMs, ...(toMs !== undefined && toMs > fromMs && { toMs }), ...(find && { find }) };
  const known = kept.recall(link.url, { from: fromMs, to: view.toMs, isFurther: find !== '' });
  if (known) return { ok: true, text: renderClip(known.facts, known.segments, view) };

  const job: Job = {
    page: pageActions('clips.run', context.signal),
    link,
    view,
    mayListen: typeof args.listen === 'boolean' ? args.listen : undefined,
    earlier: front?.tabId,
    context,
    startedAt,
    ownTabs: [],
    attempts: [],
  };
  try {
    return await read(source?.tabId, job);
  } catch (error) {
    return failureOf(error, job);
  } finally {
    for (const tabId of job.ownTabs) await closeTab(tabId, job.earlier);
  }
}

export const clipTool: Tool = {
  name: 'clip.transcribe',
  summary: serverPrompt('tool.clip.transcribe', 1),
  args: '{} for the video in the tab in front, or { "url": "https://www.tiktok.com/@a/video/1", "from": "0:30", "to": "2:00", "find": "words", "listen": true }',
  step: 'read what the clip says',
  answers: 'content',
  words: 'read',
  counts: 'pagesRead',
  inTab: 'looks',
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'browser',
  tabScoped: true,
  timeoutMs: LISTENING_LIMIT_MS,
  paths: 'none',
  ...BROWSES,
  run: transcript,
};
