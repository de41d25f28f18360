// Makes the MP4 file of an edit, with its captions as files beside it.
import { writeFile } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asString } from '../../../../shared/basics/records.ts';
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import { toSrt, toVtt } from '../../../../shared/video/footage/caption-files.ts';
import { playedPieces } from '../../../../shared/video/footage/pieces.ts';
import { type ResolvedEdl, resolveEdl } from '../../../../shared/video/footage/resolve-edl.ts';
import type { VideoJobStatus } from '../../../../shared/video/project.ts';
import { withoutCopyNumber } from '../../../abilities/files/free-name.ts';
import { logger } from '../../../core/log/logger.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { brandLogoDataUrl } from '../../video/brand/logo.ts';
import { inPlaceOfFirst, noteSteps } from '../../video-render/export/mended-save.ts';
import type { ExportRequest, ExportResult, ExportStatus } from '../../video-render/export/request.ts';
import { runExport } from '../../video-render/export/run-export.ts';
import { fitWithin, rateOf } from '../../video-render/export/size-limit.ts';
import { rememberSpeech } from '../../video-render/known-speech.ts';
import { grantMedia } from '../../video-render/media/grants.ts';
import { captionPlace, facesInFrame } from '../edits/picture.ts';
import { cacheFor, exportPath, loadEdl, loadWords, saveEdl } from '../store/edl-store.ts';
import { type DetailShown, detailShown } from './detail-shown.ts';
import { closingGround } from './closing-ground.ts';
import { type FacesShown, facesShown } from './faces-shown.ts';
import { footageAudio } from './sound-plan.ts';

const log = logger('footage');

/** Without the words, an edit with captions would be saved as if nothing were said. */
export const NO_TRANSCRIPT = "the video's transcript could not be read; open it again with footage.open";

const SRT = '.srt';
const VTT = '.vtt';

export interface ExportFootageOptions {
  runId?: string;
  /** False leaves them out of the picture. The files are written all the same. */
  captions?: boolean;
  /** For a file that is made for another program, and is not the edit's saved video. */
  outPath?: string;
  signal?: AbortSignal;
  onStatus?: (status: ExportStatus) => void;
}

export interface FootageExport
  extends VideoJobStatus, Partial<Pick<ExportResult, 'outputPath' | 'video' | 'credits' | 'stats'>> {
  resolved: ResolvedEdl;
  srtPath?: string;
}

/** Also when the edit shows no captions: they are the caption files, and tell when someone talks. */
export function resolveWithCaptions(edl: EDL): ResolvedEdl {
  return resolveEdl({ ...edl, captions: { ...edl.captions, enabled: true } }, loadWords(edl));
}

/** Of the graphics that have one, by their ids. */
function picturesIn({ overlays }: ResolvedEdl) {
  const logos: Record<string, string> = {};
  const photos: Record<string, string> = {};
  for (const { id, t, slots } of overlays) {
    const file = asString(slots.image);
    if (file && t === 'image_focus') photos[id] = grantMedia(file);
    else if (file) logos[id] = brandLogoDataUrl({ logo: file }) ?? '';
  }
  return { pictures: { ...logos, ...photos }, grants: Object.values(photos) };
}

/** What of the recording decides where graphics stand, and on what. */
interface Shown {
  seen: FacesShown;
  detail: DetailShown;
  closingGround?: string;
}

async function shownIn(edl: EDL, resolved: ResolvedEdl, signal?: AbortSignal): Promise<Shown> {
  const looks = [
    facesShown(edl, resolved, signal),
    detailShown(edl, resolved, signal),
    closingGround(edl, resolved),
  ] as const;
  const [seen, detail, ground] = await Promise.all(looks);
  return { seen, detail, ...(ground && { closingGround: ground }) };
}

/** `resolved` holds the captions that are drawn. The addresses have to be withdrawn at the end. */
function footagePayload(edl: EDL, resolved: ResolvedEdl, shown: Shown, sources = edl.sources) {
  const { style, captions, reframe, name, output } = edl;
  const granted = sources.map(({ id, path: file, width, height, fps, turn }) => {
    return { id, url: grantMedia(file), name: path.basename(file), width, height, fps, turn };
  });
  const { enabled, style: look, scale, lang, dir } = captions;
  const [face, ...others] = facesInFrame(edl);
  const { pictures, grants } = picturesIn(resolved);
  const payload = {
    resolved,
    pictures,
    sources: granted,
    style,
    lang,
    dir,
    captions: { enabled, style: look, position: captionPlace(edl), scale },
    reframeMode: reframe.mode,
    fades: edl.fades,
    ...(face && { face, others }),
    ...shown,
    name,
    format: output.format,
    burnCaptions: resolved.captions.length > 0,
  };
  return { payload, grants: [...grants, ...granted.map(({ url }) => url)] };
}

/** The graphics as an export draws them, for drawing them over nothing. They keep off the captions all the same. */
export async function graphicsPayload(edl: EDL, signal?: AbortSignal) {
  const resolved = resolveWithCaptions(edl);
  const shown = await shownIn(edl, resolved, signal);
  return footagePayload(edl, { ...resolved, segments: [] }, shown, []);
}

function notStarted(edl: EDL, resolved: ResolvedEdl, message: string, error: string): FootageExport {
  const now = Date.now();
  const progress = { progress: 0, frame: 0, totalFrames: 0 };
  const job = { id: '', projectId: edl.id, state: 'failed' as const, startedAt: now, updatedAt: now };
  return { ...job, ...progress, message, error, resolved };
}

/** The edit may have changed since the export began, so only this one entry of it is touched. */
function noteExport(edl: EDL, file: string): void {
  const latest = loadEdl(edl.id) ?? edl;
  try {
    saveEdl({ ...latest, exports: { ...latest.exports, [edl.output.format]: file } });
  } catch (error) {
    // The video is there all the same.
    log.warn(`an export could not be noted: ${errorMessage(error)}`);
  }
}

/** The path of the first, if it could be written. The video is not worth less without them. */
async function writeCaptionFiles(video: string, { captions }: ResolvedEdl): Promise<string | undefined> {
  if (captions.length === 0) return undefined;
  const base = video.replace(/\.mp4$/i, '');
  const write = (file: string, text: string) =>
    writeFile(file, text).then(
      () => file,
      () => undefined,
    );
  const [srtPath] = await Promise.all([
    write(base + SRT, toSrt(captions)),
    write(base + VTT, toVtt(captions)),
  ]);
  return srtPath;
}

export async function exportFootage(given: EDL, options: ExportFootageOptions = {}): Promise<FootageExport> {
  const { captions = true, outPath, runId, signal, onStatus } = options;
  const { maxMb } = given;
  const fitted = maxMb ? fitWithin(given.output, resolveWithCaptions(given).durationMs / 1000, maxMb) : null;
  if (typeof fitted === 'string')
    return notStarted(given, resolveWithCaptions(given), 'The video is too long for that size', fitted);
  const edl = fitted
    ? { ...given, output: { ...given.output, width: fitted.width, height: fitted.height } }
    : given;
  const resolved = resolveWithCaptions(edl);
  if (resolved.totalFrames === 0)
    return notStarted(edl, resolved, 'Nothing is left to export', 'every part of the video is cut');
  const moved = edl.sources.find(({ path: file }) => !statOrNull(file)?.isFile());
  if (moved)
    return notStarted(edl, resolved, 'The video file has moved', `there is no file at ${moved.path}`);
  const pictures = resolved.overlays.map(({ slots }) => asString(slots.image)).filter(Boolean);
  const lost = pictures.find((file) => !statOrNull(file)?.isFile());
  if (lost) return notStarted(edl, resolved, 'The picture has moved', `there is no picture at ${lost}`);

  const { format, width, height, fps } = edl.output;
  const [source] = edl.sources;
  const isBurnt = captions && edl.captions.enabled;
  const unheard = isBurnt && edl.sources.some(({ id, hasAudio }) => hasAudio && !cacheFor(edl, id));
  if (unheard) return notStarted(edl, resolved, 'The video file has changed', NO_TRANSCRIPT);
  const shown = isBurnt ? resolved : { ...resolved, captions: [] };
  const { payload, grants } = footagePayload(edl, shown, await shownIn(edl, resolved, signal));
  const request: ExportRequest = {
    kind: 'footage',
    payload,
    width,
    height,
    fps,
    totalFrames: resolved.totalFrames,
    isPlain: shown.captions.length === 0 && shown.overlays.length === 0,
    // The export finds the next free number itself.
    outPath: outPath ?? withoutCopyNumber(edl.exports?.[format] ?? exportPath(edl)),
    beside: [SRT, VTT],
    audio: footageAudio(edl, resolved),
    grants,
    limit: fitted?.limit ?? (source && rateOf(source)),
    projectId: edl.id,
    runId,
  };
  const status = await runExport(request, { signal, onStatus });
  if (status.state !== 'done' || !status.outputPath) return { ...status, resolved };
  const saved = {
    file: status.outputPath,
    of: [edl.sources.map(({ path: file }) => file), edl.name, format, captions],
    pieces: playedPieces(edl),
    beside: [SRT, VTT],
  };
  noteSteps(
    runId,
    edl.sources.map(({ path: file }) => file),
  );
  const outputPath = outPath === undefined ? await inPlaceOfFirst(runId, saved) : status.outputPath;
  const { edits: _written, ...said } = edl.captions;
  const heard = resolveWithCaptions({ ...edl, captions: said }).captions;
  rememberSpeech(
    outputPath,
    heard.flatMap(({ words }) => words),
  );
  const srtPath = await writeCaptionFiles(outputPath, resolved);
  if (outPath === undefined) noteExport(edl, outputPath);
  return { ...status, outputPath, resolved, srtPath };
}
