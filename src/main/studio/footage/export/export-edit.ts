// Exports an edit for a run, whose card follows it and plays the file.
import path from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asString } from '../../../../shared/basics/records.ts';
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { fillPlaceholders, type Said } from '../../../../shared/language/said.ts';
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import type { ResolvedEdl, ResolvedOverlay } from '../../../../shared/video/footage/resolve-edl.ts';
import type { TemplateId } from '../../../../shared/video/scenes/templates.ts';
import { setRunVideo } from '../../../agent/runs/desk/desk.ts';
import { logger } from '../../../core/log/logger.ts';
import { EXPORT_STOPPED, withPercent } from '../../video-render/export/status.ts';
import { noteKeptMusic } from '../../video-projects/projects/music.ts';
import { exactStamp } from '../../media/transcript/clock.ts';
import { playedMs } from '../edits/operation.ts';
import { loadEdl } from '../store/edl-store.ts';
import { exportFootage, type FootageExport } from './export-footage.ts';
import { enterExport, isCurrent, leaveExport, liveOf } from './live-exports.ts';

const log = logger('footage');

const SILENT_LUFS = -69;

type Size = Pick<EDL['output'], 'width' | 'height'>;

/** Tells the card that there is a new file to play. */
let cardVersion = 0;

export interface ExportEditOptions {
  captions?: boolean;
  signal?: AbortSignal;
  runId?: string;
  /** Called with a line such as "Drawing the frames · 40%", whenever it changes. */
  onProgress?: (line: Said) => void;
  /** False does not show the finished file on the card. */
  open?: boolean;
}

export interface EditExport {
  ok: boolean;
  /** As it is stored after the export. */
  edl: EDL;
  result: FootageExport;
}

/** `size` is that of its picture. */
function drawCard(edl: EDL, runId: string | undefined, file?: string, size: Size = edl.output): void {
  if (!runId) return;
  const { state, progress = 0, message } = liveOf(edl.id).status;
  try {
    setRunVideo(runId, {
      kind: 'footage',
      projectId: edl.id,
      state: state === 'idle' ? 'ready' : state,
      progress,
      message,
      fileName: state === 'done' && file ? path.basename(file) : null,
      fileVersion: cardVersion,
      seconds: Math.round(playedMs(edl) / 1000),
      width: size.width,
      height: size.height,
    });
  } catch (error) {
    log.warn(`could not draw the video on the card: ${errorMessage(error)}`);
  }
}

/** One at a time for each edit: it stops an export of the same edit that still runs. */
export async function exportEdit(edl: EDL, options: ExportEditOptions = {}): Promise<EditExport> {
  const { captions, signal, runId, onProgress, open = true } = options;
  const controller = enterExport(edl.id);
  const entry = liveOf(edl.id);
  entry.status = { state: 'rendering', message: 'Getting ready', progress: 0 };
  drawCard(edl, runId);
  let told = '';
  try {
    const result = await exportFootage(edl, {
      captions,
      runId,
      signal: eitherSignal(controller.signal, signal),
      onStatus(status) {
        if (!isCurrent(edl.id, controller)) return;
        entry.status = { ...entry.status, ...status };
        drawCard(edl, runId);
        const line = withPercent({ ...status, message: status.message || entry.status.message });
        const words = fillPlaceholders(line);
        if (words !== told) onProgress?.(line);
        told = words;
      },
    });
    const ok = result.state === 'done';
    if (ok) noteKeptMusic(edl.audio.music?.path);
    if (isCurrent(edl.id, controller)) {
      const { resolved: _frames, ...status } = result;
      entry.status = { ...status, ...(ok && { message: 'Saved' }) };
      if (open) {
        cardVersion++;
        drawCard(edl, runId, result.outputPath, result.resolved);
      }
    }
    return { ok, edl: loadEdl(edl.id) ?? edl, result };
  } catch (error) {
    if (isCurrent(edl.id, controller))
      entry.status = { state: 'failed', message: 'Could not save the video', error: errorMessage(error) };
    drawCard(edl, runId);
    throw error;
  } finally {
    leaveExport(edl.id, controller);
  }
}

/** The size of a picture that had to shrink for its file to be small enough, as a sentence of its own. */
export function shrunkSize({ edl: { output }, result: { resolved } }: EditExport): string {
  const { width, height } = resolved;
  return width < output.width ? `For so small a file its picture is ${width}×${height}.` : '';
}

/** Where captions are on and nothing is left to be written, as a sentence of its own. */
export function lackOfCaptions({ edl, result: { resolved } }: Pick<EditExport, 'edl' | 'result'>): string {
  const isLacking = edl.captions.enabled && resolved.captions.length === 0;
  return isLacking ? 'It shows no captions, because nobody is heard speaking in what is left.' : '';
}

/** Less is hardly heard. */
const TOLD_DB = 3;

/** How loud a saved video has become, as a sentence of its own. Empty for a silent one. */
export function loudnessOf({ stats }: FootageExport): string {
  const { lufs = SILENT_LUFS, musicUnderDb, evenedDb = 0 } = stats?.audio ?? {};
  if (lufs <= SILENT_LUFS) return '';
  const music =
    musicUnderDb === undefined ? '' : `, the music ${Math.round(musicUnderDb)} dB under what is said`;
  const evened =
    evenedDb < TOLD_DB ? '' : ` What was said too quietly was lifted by up to ${Math.round(evenedDb)} dB.`;
  return `Its sound is at ${roundTo(lufs, 1)} LUFS${music}.${evened}`;
}

const GRAPHICS: Partial<Record<TemplateId, string>> = {
  lower_third: 'The name',
  stat_callout: 'The number',
  title_overlay: 'The title',
  logo: 'The logo',
};

const NOBODY_FOUND =
  'No face was found in the picture. If somebody is in it, look at the video, and give another "position" to what covers them.';

/** In the saved video, which is what is looked at. */
function timeOf({ startMs, endMs }: ResolvedOverlay, { durationMs }: ResolvedEdl): string {
  const [from, to] = [startMs, endMs].map(exactStamp);
  return from === exactStamp(0) && to === exactStamp(durationMs) ? 'all the time' : `from ${from} to ${to}`;
}

/** Where and when graphics stand, so that nobody has to look at the video to learn it. */
export function placesOf({ edl, result: { stats, resolved } }: Pick<EditExport, 'edl' | 'result'>): string {
  const placed = resolved.overlays.flatMap((overlay) => {
    const { id, t, slots } = overlay;
    const [what, where] = [GRAPHICS[t], stats?.places?.get(id)?.where];
    const text = asString(slots.title) || asString(slots.name);
    return what && where ? [{ what, where, text, when: timeOf(overlay, resolved) }] : [];
  });
  const sentences = placed.map(({ what, where, text, when }) => {
    const isOne = placed.filter((other) => other.what === what).length === 1;
    return `${what}${isOne || !text ? '' : ` "${text}"`} stands ${where} ${when}.`;
  });
  const isUnseen = sentences.length > 0 && edl.reframe.face === null;
  return [...new Set(sentences), ...(isUnseen ? [NOBODY_FOUND] : [])].join(' ');
}

/** What a failed export says of itself. */
export function failureOf({
  state,
  error,
  message,
}: Pick<FootageExport, 'state' | 'error' | 'message'>): string {
  if (state === 'cancelled') return EXPORT_STOPPED;
  return error || fillPlaceholders(message) || 'the save failed';
}
