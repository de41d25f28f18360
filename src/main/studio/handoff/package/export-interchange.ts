// A folder with the edit in every form that desktop editors open, and the script that builds it in the editor meant.
import { existsSync } from 'node:fs';
import { mkdir, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setImmediate } from 'node:timers/promises';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import { resolveEdl, type TranscriptWords } from '../../../../shared/video/footage/resolve-edl.ts';
import { mediaSeconds } from '../../../core/files/media-file.ts';
import { nameFrom, uniquePath } from '../../../abilities/files/free-name.ts';
import type { Editor } from '../../video-projects/routing/editors.ts';
import { aeJsx } from '../scripts/after-effects.ts';
import { resolveLua } from '../scripts/resolve.ts';
import {
  buildTimeline,
  type NeutralTimeline,
  type OverlaySequence,
  UNNAMED,
} from '../timeline/neutral-timeline.ts';
import { srtFile, vttFile } from '../writers/captions.ts';
import { cmx3600 } from '../writers/cmx3600.ts';
import { fcpxml } from '../writers/fcpxml.ts';
import { xmeml } from '../writers/xmeml.ts';
import { findOverlaySequences } from './overlay-sequences.ts';

const LONGEST_BASE = 60;

/** Full paths, in the order in which the report names them. */
interface PackageFiles {
  /** Null without captions. */
  srt: string | null;
  vtt: string | null;
  fcpxml: string;
  xml: string;
  edl: string;
  /** Where the build script leaves its receipt. */
  result?: string;
  /** Where After Effects saves the project. */
  aep?: string;
  /** Where the editor puts the finished video. */
  render?: string;
  lua?: string;
  jsx?: string;
}

export interface InterchangePackage {
  app: Editor;
  dir: string;
  base: string;
  timeline: NeutralTimeline;
  files: PackageFiles;
}

/** A video that the editor is to make. */
export interface RenderRequest {
  dir: string;
  /** Without its extension. */
  name: string;
  burnCaptions: boolean;
}

export interface InterchangeOptions {
  app: Editor;
  words?: TranscriptWords;
  /** Looked for in the package's own folder when absent. */
  overlays?: readonly OverlaySequence[];
  render?: RenderRequest | null;
  now?: number;
}

/** A name as files and folders can have it. */
export function safeBase(name: string): string {
  return nameFrom(name, LONGEST_BASE) || UNNAMED;
}

/** What only the one editor gets. */
function editorFiles(
  app: Editor,
  timeline: NeutralTimeline,
  common: PackageFiles,
  {
    at,
    render,
    now = Date.now(),
  }: Pick<InterchangeOptions, 'render' | 'now'> & { at: (ending: string) => string },
): { files: PackageFiles; script?: { path: string; text: string } } {
  const stamp = new Date(now).toISOString();
  const video = render ? join(render.dir, `${render.name}.mp4`) : null;
  if (app === 'davinci') {
    const [result, lua] = [at('.resolve-result.json'), at('.lua')];
    const text = resolveLua(
      timeline,
      {
        project: `Dorvane - ${timeline.name}`,
        fcpxml: common.fcpxml,
        xml: common.xml,
        srt: common.srt,
        resultPath: result,
        render: render ?? null,
      },
      stamp,
    );
    return {
      files: { ...common, result, ...(video && { render: video }), lua },
      script: { path: lua, text },
    };
  }
  if (app === 'aftereffects') {
    const [result, jsx] = [at('.ae-result.json'), at('.jsx')];
    // The project of an earlier hand-off is the user's by now.
    const aep = uniquePath(at('.aep'), existsSync);
    const text = aeJsx(
      timeline,
      { resultPath: result, aepPath: aep, render: video ? { path: video } : null },
      stamp,
    );
    return {
      files: { ...common, result, aep, ...(video && { render: video }), jsx },
      script: { path: jsx, text },
    };
  }
  return { files: common };
}

/** Rejects for an edit of which nothing is left, before it writes anything. */
export async function exportInterchange(
  edl: EDL,
  dir: string,
  { app, words, overlays, ...options }: InterchangeOptions,
): Promise<InterchangePackage> {
  const resolved = resolveEdl(edl, words);
  if (resolved.segments.length === 0)
    throw new Error('the edit has nothing left to play (every part is cut)');
  const music = edl.audio.music?.path;
  const musicSeconds = music ? await mediaSeconds(music) : null;
  const timeline = buildTimeline(edl, resolved, {
    overlays: overlays ?? (await findOverlaySequences(join(dir, 'overlays'))),
    musicDurationMs: musicSeconds && musicSeconds * SECOND_MS,
  });

  await mkdir(dir, { recursive: true });
  const base = safeBase(timeline.name);
  const at = (ending: string) => join(dir, `${base}${ending}`);
  const { captions, lang } = timeline;
  // Those of an earlier hand-off may have been corrected since.
  const captionFile = (ending: string) => (captions.length > 0 ? uniquePath(at(ending), existsSync) : null);
  const common: PackageFiles = {
    srt: captionFile('.srt'),
    vtt: captionFile('.vtt'),
    fcpxml: at('.fcpxml'),
    xml: at('.xml'),
    edl: at('.edl'),
  };
  const { files, script } = editorFiles(app, timeline, common, { at, ...options });
  // A receipt that is read later can then only be this one's.
  if (files.result) await rm(files.result, { force: true });

  const writers: readonly (readonly [path: string | null, write: () => string])[] = [
    [files.srt, () => srtFile(captions)],
    [files.vtt, () => vttFile(captions, lang)],
    [files.fcpxml, () => fcpxml(timeline)],
    [files.xml, () => xmeml(timeline)],
    [files.edl, () => cmx3600(timeline)],
    [script?.path ?? null, () => script?.text ?? ''],
  ];
  const texts: [path: string, text: string][] = [];
  for (const [path, write] of writers) {
    if (path) texts.push([path, write()]);
    // A long edit must not hold up the hotkeys.
    await setImmediate();
  }
  await Promise.all(texts.map(([path, text]) => writeFile(path, text)));
  return { app, dir, base, timeline, files };
}
