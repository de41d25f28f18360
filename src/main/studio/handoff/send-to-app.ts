// Hands an edit to an editor: a package beside the recording, what the editor cannot draw itself, and the editor's part.
import { mkdir } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { said } from '../../../shared/language/said.ts';
import type { EDL } from '../../../shared/video/footage/edl.ts';
import { resolveEdl } from '../../../shared/video/footage/resolve-edl.ts';
import { failed } from '../../agent/tools/failure.ts';
import type { ToolResult } from '../../agent/tools/tool.ts';
import { logger } from '../../core/log/logger.ts';
import { statOrNull } from '../../core/store/file-facts.ts';
import { exportFootage } from '../footage/export/export-footage.ts';
import { loadWords } from '../footage/store/edl-store.ts';
import type { Editor } from '../video-projects/routing/editors.ts';
import { APP_KEYS, APP_NAMES } from './editors/app-keys.ts';
import { detectApps, type EditorApps } from './editors/detect.ts';
import type { HandOffResult, RunnerOptions } from './editors/hand-off-result.ts';
import { runAfterEffects } from './editors/run-after-effects.ts';
import { runCapCut, runExpress, runPremiere } from './editors/run-by-hand.ts';
import { runResolve } from './editors/run-resolve.ts';
import { renderOverlaySequence } from './overlays/render-overlays.ts';
import {
  exportInterchange,
  type InterchangePackage,
  type RenderRequest,
  safeBase,
} from './package/export-interchange.ts';
import { packageSummary } from './package/summary.ts';
import type { OverlaySequence } from './timeline/neutral-timeline.ts';

const log = logger('handoff');

export interface SendOptions extends RunnerOptions {
  /** Has the editor make a video too, where a script can ask it to. */
  render?: boolean;
  /** With the captions in its picture. */
  burn?: boolean;
}

/** They take the graphics as pictures. The others get a finished video. */
const TAKES_OVERLAYS: readonly Editor[] = ['davinci', 'premiere', 'aftereffects'];
const RENDERS: readonly Editor[] = ['davinci', 'aftereffects'];

function notInstalled(app: Editor, apps: EditorApps): ToolResult {
  const others = APP_KEYS.filter((key) => key !== 'express' && apps[key].installed).map(
    (key) => APP_NAMES[key],
  );
  const message = `${APP_NAMES[app]} is not installed on this computer.`;
  const installed =
    others.length > 0 ? `Installed editors: ${others.join(', ')}.` : 'No other editor is installed.';
  const hint = others.length > 0 ? `use ${others.join(' or ')}` : 'edit it in Dorvane';
  const advice = "Tell the user, and offer Dorvane's own editor (footage.edit) or one of those.";
  return {
    ok: false,
    text: `FAILED: ${message} ${installed} ${advice}`,
    error: { code: 'APP_NOT_FOUND', message, hint },
  };
}

/** The edit goes without them when they cannot be drawn, and the report says so. */
async function drawOverlays(
  edl: EDL,
  folder: string,
  { signal, progress }: RunnerOptions,
): Promise<OverlaySequence[]> {
  // A credit for the music is a graphic too.
  if (resolveEdl(edl).overlays.length === 0) return [];
  progress?.(said('Rendering the overlays'));
  return renderOverlaySequence(edl, folder, signal).catch((error: unknown) => {
    log.warn(`the graphics could not be drawn: ${errorMessage(error)}`);
    return [];
  });
}

async function cutVideo(
  edl: EDL,
  outPath: string,
  captions: boolean,
  { signal, progress }: RunnerOptions,
): Promise<string | null> {
  progress?.(said('Rendering the cut video'));
  try {
    const { outputPath = '', error } = await exportFootage(edl, { outPath, captions, signal });
    if (error) log.warn(`the cut video could not be made: ${error}`);
    return statOrNull(outputPath)?.isFile() ? outputPath : null;
  } catch (error) {
    log.warn(`the cut video could not be made: ${errorMessage(error)}`);
    return null;
  }
}

async function runEditor(
  edl: EDL,
  folder: string,
  pack: InterchangePackage,
  apps: EditorApps,
  options: RunnerOptions,
): Promise<HandOffResult> {
  // What is made for the editor lies with the rest that it gets.
  const video = path.join(folder, `${safeBase(edl.name)} (cut).mp4`);
  switch (pack.app) {
    case 'davinci':
      return runResolve(pack, apps.davinci, options);
    case 'aftereffects':
      return runAfterEffects(pack, apps.aftereffects, options);
    case 'premiere':
      return runPremiere(pack, apps.premiere);
    case 'capcut':
      return runCapCut(pack, apps.capcut, await cutVideo(edl, video, false, options));
    case 'express':
      return runExpress(pack, await cutVideo(edl, video, true, options));
  }
}

export async function sendToApp(edl: EDL, app: Editor, options: SendOptions = {}): Promise<ToolResult> {
  const { render = false, burn = true, signal } = options;
  const apps = await detectApps();
  if (!apps[app].installed) return notInstalled(app, apps);

  const name = APP_NAMES[app];
  const base = safeBase(edl.name);
  const folder = path.join(path.dirname(edl.sources[0]?.path ?? ''), `${base} - for ${name}`);
  await mkdir(folder, { recursive: true });
  const overlays = TAKES_OVERLAYS.includes(app)
    ? await drawOverlays(edl, path.join(folder, 'overlays'), options)
    : [];
  if (signal?.aborted) return failed('stopped.');

  const video: RenderRequest = { dir: folder, name: `${base} (${name})`, burnCaptions: burn };
  let pack: InterchangePackage;
  try {
    pack = await exportInterchange(edl, folder, {
      app,
      words: loadWords(edl),
      ...(overlays.length > 0 && { overlays }),
      render: render && RENDERS.includes(app) ? video : null,
    });
  } catch (error) {
    return failed(errorMessage(error));
  }
  const { status, text } = await runEditor(edl, folder, pack, apps, options);
  const ok = status !== 'failed';
  const heading = [name, apps[app].version].filter(Boolean).join(' ');
  const isTimeline = TAKES_OVERLAYS.includes(app);
  const isLying = isTimeline && edl.sources.some(({ turn }) => turn);
  const lying = isLying ? `\nThe recording lies there as it was filmed: turn its picture in ${name}.` : '';
  const isPartly = isTimeline && (edl.audio.music?.parts ?? []).length > 1;
  const partly = isPartly
    ? `\nThe music lies there only under the first of its parts: add the others in ${name}.`
    : '';
  const report = `${heading}\n${packageSummary(pack)}\n\n${text}${lying}${partly}`;
  return { ok, text: ok ? report : `FAILED: ${report}` };
}
