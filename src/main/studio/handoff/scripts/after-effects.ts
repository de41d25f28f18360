// The script that builds an edit inside After Effects, and tells in a receipt how each step went.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { asciiJson } from '../../../../shared/text/ascii-json.ts';
import type { NeutralTimeline } from '../timeline/neutral-timeline.ts';
import { sequenceFile } from '../timeline/notation.ts';
import { placement } from '../timeline/placement.ts';
import { AFTER_EFFECTS_BUILD } from './after-effects-build.ts';
import { commentText, inFolder } from './script-text.ts';

export interface AeScriptOptions {
  resultPath: string;
  aepPath: string;
  render: { path: string } | null;
}

function jobOf(timeline: NeutralTimeline, { resultPath, aepPath, render }: AeScriptOptions) {
  const { name, width, height, fps, totalFrames, reframe, clips, overlays, music, captions } = timeline;
  return {
    name,
    width,
    height,
    fps,
    totalFrames,
    resultPath,
    aepPath,
    render,
    rtl: timeline.dir === 'rtl',
    clips: clips.map((clip) => {
      const { scale, dx, dy } = placement(clip, width, height, reframe);
      const { path, inMs, recIn, frames } = clip;
      return { path, inSec: inMs / 1000, recIn, frames, scale: roundTo(scale * 100, 3), dx, dy };
    }),
    overlays: overlays.map(({ dir, pattern, first, recIn, frames }) => {
      return { first: inFolder(dir, sequenceFile(pattern, first)), recIn, frames };
    }),
    music: music && { path: music.path, recIn: music.recIn, frames: music.frames, gainDb: music.gainDb },
    captions: captions.map(({ startMs, endMs, text }) => ({ s: startMs / 1000, e: endMs / 1000, text })),
  };
}

/** In the JavaScript of 1999, which After Effects speaks. */
export function aeJsx(timeline: NeutralTimeline, options: AeScriptOptions, stamp: string): string {
  return `// Dorvane: builds "${commentText(timeline.name)}" in After Effects. Generated ${stamp}.
// Run: AfterFX.exe -r "<this file>", or File > Scripts > Run Script File.
(function () {
  var job = ${asciiJson(jobOf(timeline, options))};
${AFTER_EFFECTS_BUILD}})();
`;
}
