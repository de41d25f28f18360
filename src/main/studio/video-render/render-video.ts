// Exports a planned video, with the user's own pictures and clips in it.
import { existsSync } from 'node:fs';
import { clamp } from '../../../shared/basics/numbers.ts';
import { asNumber } from '../../../shared/basics/records.ts';
import { breakCaptionLines, captionUnitChars } from '../../../shared/video/footage/caption-lines.ts';
import { fadesOf } from '../../../shared/video/footage/fades.ts';
import type { VideoAsset, VideoProject } from '../../../shared/video/project.ts';
import type { Timeline } from '../../../shared/video/timeline.ts';
import type { LeastLoudness, PartLevel, SoundSegment } from '../../../shared/video-render/port-messages.ts';
import { rememberSpeech } from './known-speech.ts';
import { brandLogoDataUrl } from '../video/brand/logo.ts';
import type {
  ExportAudio,
  ExportOptions,
  ExportRequest,
  ExportResult,
  ExportTrack,
} from './export/request.ts';
import { runExport } from './export/run-export.ts';
import { sentencesOf, type Span, speechSpans } from './export/speech-spans.ts';
import { grantMedia } from './media/grants.ts';
import { spokenWords, voiceStartSec } from './spoken-words.ts';

/** The page can load these by itself. */
const OWN_ADDRESS = /^(?:https?|data|blob):/i;

/** As phones and sites expect speech. */
const EVENED: LeastLoudness = { lufs: -16, mostDb: 30, mostDownDb: 12 };
/** A plan gives no clip more of its own sound than so many times what it has. */
const LOUDEST_CLIP = 4;
/** The last clip does not break off. */
const SOFT_END_MS = 200;
/** Without a click. */
const SHORTEST_FADE_MS = 12;

export interface VideoToRender {
  project: VideoProject;
  timeline: Timeline;
  outPath: string;
  audio: { sfx: boolean; voiceover: boolean };
}

export interface RenderOptions extends ExportOptions, Pick<ExportRequest, 'limit' | 'windows'> {
  tracks?: ExportTrack[];
}

/** A file's address does not load everywhere, so the logo comes along as a picture. */
function withLogo(project: VideoProject): VideoProject {
  const { brand } = project;
  return brand ? { ...project, brand: { ...brand, logo: brandLogoDataUrl(brand) ?? undefined } } : project;
}

/** When somebody speaks in a stretch of a clip. Of one that was not listened to, it may be all of it. */
function spokenIn({ at, from, to }: SoundSegment, words?: VideoAsset['words']): Span[] {
  const heard = words?.map(({ s, e }): Span => [s / 1000, e / 1000]) ?? [[from, to]];
  return heard.flatMap(([start, end]): Span[] =>
    end > from && start < to ? [[at + Math.max(start, from) - from, at + Math.min(end, to) - from]] : [],
  );
}

/** The sound of the user's clips, in step with their pictures. Under a voice it stays in the background. */
function clipSounds(
  { scenes }: VideoProject['storyboard'],
  assets: readonly VideoAsset[],
  { fps, scenes: laid }: Timeline,
  isSpoken: boolean,
): Pick<ExportAudio, 'sources' | 'segments' | 'speech'> {
  const parts = new Map<string, PartLevel[]>();
  const segments = laid.flatMap(({ id, t, start, dur, crossIn }, index): SoundSegment[] => {
    const slots = t === 'clip' ? scenes.find((scene) => scene.id === id)?.slots : undefined;
    if (!slots || typeof slots.video !== 'string') return [];
    const volume = clamp(asNumber(slots.volume, 1), 0, LOUDEST_CLIP);
    if (volume === 0) return [];
    const [from, to] = [asNumber(slots.from), asNumber(slots.to, Infinity)];
    const isTalk = Boolean(assets.find((asset) => asset.id === slots.video)?.words?.length);
    // A sentence is heard up to its last word, also while the next picture comes in.
    const longest = isTalk ? SOFT_END_MS : Infinity;
    const fadeOf = (frames: number) => clamp((1000 * frames) / fps, SHORTEST_FADE_MS, longest);
    const next = laid[index + 1];
    const fades = { fadeMs: fadeOf(crossIn), fadeOutMs: next ? fadeOf(next.crossIn) : SOFT_END_MS };
    // The sound of one take goes on without a gap between its scenes.
    const tail = next?.isSameTake ? SHORTEST_FADE_MS / 1000 : 0;
    const times = { at: start / fps, from, to: Math.min(to, from + dur / fps) + tail };
    const segment = { key: slots.video, ...times, dialog: !isSpoken, plain: !isSpoken, ...fades };
    if (volume === 1) return [segment];
    if (isSpoken) return [{ ...segment, gain: volume }];
    const part = { start: times.at, end: times.at + times.to - from, gain: volume };
    parts.set(slots.video, [...(parts.get(slots.video) ?? []), part]);
    return [segment];
  });
  const heard = assets.filter(({ id, path }) => segments.some(({ key }) => key === id) && existsSync(path));
  const audible = segments.filter(({ key }) => heard.some(({ id }) => id === key));
  const sentencesIn = ({ id, words = [] }: VideoAsset) =>
    audible
      .filter(({ key }) => key === id)
      .flatMap((segment) =>
        sentencesOf(
          words.flatMap((word) =>
            spokenIn(segment, [word]).map(([start, end]) => ({ ...word, s: 1000 * start, e: 1000 * end })),
          ),
        ),
      );
  const speech = audible.flatMap((segment) =>
    spokenIn(segment, heard.find(({ id }) => id === segment.key)?.words),
  );
  return {
    // Who was far from the camera is as loud as who was near.
    sources: heard.map((asset) => ({
      key: asset.id,
      path: asset.path,
      maySkip: true,
      ...(!isSpoken && asset.words?.length && { least: { ...EVENED, sentences: sentencesIn(asset) } }),
      ...(parts.has(asset.id) && { parts: parts.get(asset.id) }),
    })),
    segments: audible,
    // A voice-over is speech by itself, and what lies under it is none.
    ...(!isSpoken && audible.length > 0 && { speech: speechSpans(speech) }),
  };
}

/** What `runExport` needs to know of a planned video. The user's own files are granted to the pages. */
export function storyboardRequest(
  { project, timeline, outPath, audio }: VideoToRender,
  tracks?: ExportTrack[],
): ExportRequest {
  const local = project.assets.filter(({ path }) => path && !OWN_ADDRESS.test(path));
  const assetUrls = Object.fromEntries(local.map(({ id, path }) => [id, grantMedia(path)]));
  const { width, height, fps, totalFrames, scenes } = timeline;
  const voice = scenes.flatMap((scene) =>
    audio.voiceover && scene.vo?.path ? [{ at: voiceStartSec(scene, fps), path: scene.vo.path }] : [],
  );
  const { subtitles: isWritten, lang } = project.storyboard.meta;
  const subtitles = isWritten
    ? breakCaptionLines(
        spokenWords(project, timeline, audio.voiceover),
        captionUnitChars(width, height, lang),
      )
    : [];
  return {
    kind: 'storyboard',
    payload: { project: withLogo(project), timeline, assetUrls, subtitles },
    width,
    height,
    fps,
    totalFrames,
    outPath,
    audio: {
      sfx: audio.sfx,
      voice,
      fades: fadesOf(project.storyboard.style),
      tracks,
      ...clipSounds(project.storyboard, local, timeline, voice.length > 0),
    },
    grants: Object.values(assetUrls),
    projectId: project.id,
  };
}

export async function renderVideo(
  video: VideoToRender,
  { signal, onStatus, tracks, ...options }: RenderOptions = {},
): Promise<ExportResult> {
  const result = await runExport({ ...storyboardRequest(video, tracks), ...options }, { signal, onStatus });
  const { project, timeline, audio } = video;
  const clips = project.assets.filter(({ kind }) => kind === 'video');
  // Of a clip that was not listened to, nobody knows what is said.
  if (result.state === 'done' && result.outputPath && clips.every(({ words }) => words))
    rememberSpeech(result.outputPath, spokenWords(project, timeline, audio.voiceover));
  return result;
}
