// The script that builds an edit inside DaVinci Resolve, and tells in a receipt how each step went.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import type { RenderRequest } from '../package/export-interchange.ts';
import type { NeutralTimeline } from '../timeline/neutral-timeline.ts';
import { placement } from '../timeline/placement.ts';
import { luaValue } from './lua-value.ts';
import { RESOLVE_BUILD } from './resolve-build.ts';
import { commentText, inFolder } from './script-text.ts';

export interface ResolveScriptOptions {
  /** The name of the project to make. */
  project: string;
  fcpxml: string | null;
  xml: string | null;
  srt: string | null;
  resultPath: string;
  render: RenderRequest | null;
}

function jobOf(timeline: NeutralTimeline, options: ResolveScriptOptions) {
  const { name, fps, width, height, reframe, clips, overlays, music } = timeline;
  const { project, fcpxml, xml, srt, resultPath, render } = options;
  return {
    name,
    project,
    fps,
    width,
    height,
    reframe,
    fcpxml,
    xml,
    srt,
    resultPath,
    render: render && { dir: render.dir, name: render.name, burnCaptions: render.burnCaptions },
    clips: clips.map((clip) => {
      const { dx, dy, extraScale } = placement(clip, width, height, reframe);
      const { path, inMs, outMs, recIn, frames } = clip;
      const times = { inMs: roundTo(inMs, 3), outMs: roundTo(outMs, 3), recIn, frames };
      // Resolve counts upwards. Taken from 0, a level picture is not tilted by "-0".
      return { path, ...times, pan: dx, tilt: 0 - dy, zoom: extraScale };
    }),
    overlays: overlays.map(({ id, dir, pattern, first, count, recIn, frames, track }) => {
      return { id, pattern: inFolder(dir, pattern), first, count, recIn, frames, track };
    }),
    music: music && { path: music.path, recIn: music.recIn, frames: music.frames, gainDb: music.gainDb },
  };
}

/** In Lua 5.1. */
export function resolveLua(timeline: NeutralTimeline, options: ResolveScriptOptions, stamp: string): string {
  return `-- Dorvane: builds "${commentText(timeline.name)}" in DaVinci Resolve. Generated ${stamp}.
-- Run it from Workspace > Scripts (Free and Studio), or from outside with
-- fuscript.exe -l lua <this file> (Studio, with external scripting set to Local).
-- Every run makes a new project; your other projects are not touched.
local job = ${luaValue(jobOf(timeline, options))}
${RESOLVE_BUILD}`;
}
