// `footage.open`, `footage.describe`, `footage.export` and `footage.status`.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { isFiniteNumber } from '../../../../shared/basics/records.ts';
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { unlessAborted } from '../../../../shared/basics/time.ts';
import { fillPlaceholders, said, type Said } from '../../../../shared/language/said.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { logger } from '../../../core/log/logger.ts';
import { textArgument } from '../../video-projects/tools/arguments.ts';
import { savedLater } from '../../video-projects/tools/saved-later.ts';
import { EXPORT_STOPPED, lackOf } from '../../video-render/export/status.ts';
import { exactStamp } from '../../media/transcript/clock.ts';
import { setFormat } from '../edits/picture.ts';
import {
  type EditExport,
  exportEdit,
  failureOf,
  lackOfCaptions,
  loudnessOf,
  placesOf,
} from '../export/export-edit.ts';
import { statusLine } from '../export/status-line.ts';
import { withFocus } from '../opening/find-focus.ts';
import { telemetryFor } from '../plan/apply-plan.ts';
import { describeStills, describeText } from '../plan/describe-footage.ts';
import { persistTelemetry, saveEdl } from '../store/edl-store.ts';
import { fileAt } from './edit-tool.ts';
import { LOOK, picturesOf } from './saved-pictures.ts';
import { type Call, findEdit, findEditAndCache, mediaOf, namedEdit, Refusal } from './target.ts';

const log = logger('footage');

/** A shorter one is a click. With more of them, it is a loud place. */
const [LEAST_NOISE_MS, MOST_NOISES] = [100, 20];

async function describe(call: Call) {
  const { edl, cache } = await findEditAndCache(call);
  const telemetry = telemetryFor(edl);
  const text = await describeText(cache, { telemetry, signal: call.context.signal });
  persistTelemetry(edl, telemetry);
  return { edl, cache, text };
}

export async function runOpen(call: Call): Promise<ToolResult> {
  if (mediaOf(call.args).length === 0) throw new Refusal('"path" is the video file to open');
  const { edl, text } = await describe(call);
  return succeeded(`Opened for editing (id ${edl.id}). ${text.split('\n', 1)[0] ?? ''}`);
}

export async function runDescribe(call: Call): Promise<ToolResult> {
  const { cache, text: about } = await describe(call);
  const spoken = cache.segments.map(
    ({ start, end, text: words }) => `  ${exactStamp(start)}–${exactStamp(end)} ${words.trim()}`,
  );
  const lone = (cache.noises ?? []).filter(([start, end]) => end - start >= LEAST_NOISE_MS);
  const noises = lone.length > MOST_NOISES ? [] : lone.map((ends) => ends.map(exactStamp).join('–'));
  const text = [
    about,
    ...(spoken.length > 0 ? ['What is said, by its times:', ...spoken] : []),
    ...(noises.length > 0 ? [`Short sounds that are no voice: ${noises.join(', ')}`] : []),
  ].join('\n');
  if (call.args.look !== true) return succeeded(text);
  const stills = await describeStills(cache).catch((error: unknown) => {
    log.warn(`no stills of the video: ${errorMessage(error)}`);
    return [];
  });
  if (stills.length === 0) return succeeded(text);
  const images = stills.map(({ ms, dataUrl }) => ({
    dataUrl,
    detail: 'low' as const,
    name: `the video at ${Math.round(ms / 1000)}s`,
  }));
  return { ...succeeded(`${text}\nPictures of it are attached, each with its time.`), images };
}

function savedText(made: EditExport, file: string): string {
  const { result } = made;
  const { video, srtPath } = result;
  const facts = video
    ? ` — ${video.width}×${video.height}, ${video.fps} fps, ${roundTo(video.seconds, 1).toFixed(1)} s`
    : '';
  const saved = `Saved and verified (playing now): ${file}${facts}`;
  return [
    saved,
    srtPath && `Captions: ${srtPath}`,
    lackOfCaptions(made),
    placesOf(made),
    loudnessOf(result),
    fillPlaceholders(lackOf(result) ?? ''),
  ]
    .filter(Boolean)
    .join('\n');
}

/** The exports that nobody waits for, by the run and by what they save. */
const inBackground = new Map<string, Promise<EditExport>>();

export async function runExportTool(call: Call): Promise<ToolResult> {
  const { args, context } = call;
  const { runId, signal } = context;
  const found = await findEdit(call);
  const format = textArgument(args.format, 12);
  const shaped = format
    ? saveEdl(setFormat(await withFocus(found, { signal, follows: true }), format).edl)
    : found;
  const isLimited = isFiniteNumber(args.max_mb) && args.max_mb > 0;
  const edl = isLimited ? saveEdl({ ...shaped, maxMb: Number(args.max_mb) }) : shaped;
  const captions = args.captions !== false;
  const key = JSON.stringify([runId, captions, { ...edl, updatedAt: 0 }]);
  const begun = inBackground.get(key);
  if (args.wait === false) {
    if (!begun) {
      const exporting = exportEdit(edl, { captions, runId });
      inBackground.set(key, exporting);
      exporting
        .catch((error: unknown) => log.warn(`a background export failed: ${errorMessage(error)}`))
        .finally(() => inBackground.delete(key));
    }
    return savedLater('Saving in the background; this card plays it when ready. Do not wait for it.');
  }
  const onProgress = (line: Said) => context.progress(said('Saving: {line}', { line }));
  // One that has begun is waited for: beginning anew would throw its frames away.
  const saved = await (begun
    ? unlessAborted(begun, signal, null)
    : exportEdit(edl, { captions, runId, signal, onProgress }));
  if (!saved) return failed(EXPORT_STOPPED);
  const { ok, result } = saved;
  if (!ok || !result.outputPath) return failed(failureOf(result));
  const { outputPath } = result;
  const images = await picturesOf(saved);
  const text = savedText(saved, outputPath);
  if (images.length === 0) return { ok: true, text, file: fileAt(outputPath) };
  return { ok: true, text: `${text}\n${LOOK}`, file: fileAt(outputPath), images };
}

export async function runStatus(call: Call): Promise<ToolResult> {
  const edl = await namedEdit(call);
  return succeeded(edl ? statusLine(edl) : 'No video is open for editing.');
}
