// The editors that take no script: they are opened where that helps, and the agent is told how to go on.
import { join } from 'node:path';
import { outsideAddress } from '../../../core/net/addresses.ts';
import type { InterchangePackage } from '../package/export-interchange.ts';
import type { TimelineOverlay } from '../timeline/neutral-timeline.ts';
import { sequenceFile } from '../timeline/notation.ts';
import { type CapCutApp, capcutDraftFormat, type EditorApp } from './detect.ts';
import { type HandOffResult, launch } from './hand-off-result.ts';

const handed = (opening: string, next: string): HandOffResult => {
  return { status: 'handed', text: `${opening}\n${next}` };
};

function overlayPlace({ dir, pattern, first, recIn, track }: TimelineOverlay, fps: number): string {
  return `${join(dir, sequenceFile(pattern, first))} at ${(recIn / fps).toFixed(2)}s on V${track}`;
}

export async function runPremiere(
  { files, timeline }: InterchangePackage,
  { exe, running, version }: EditorApp,
): Promise<HandOffResult> {
  if (exe && !running) await launch(exe);
  const { name, overlays, fps } = timeline;
  const captions = files.srt
    ? `Ctrl+I, screen.pickfile ${files.srt}; drag it from the Project panel onto the timeline at 00:00 -> it becomes a caption track.`
    : '(no captions)';
  const places = overlays.map((overlay) => overlayPlace(overlay, fps)).join('; ');
  const steps = [
    `1. a project must be open (Ctrl+Alt+N new, or the user's own).`,
    `2. Ctrl+I, screen.pickfile ${files.xml} -> a bin and the sequence "${name}" appear; double-click the sequence.`,
    `3. ${captions}`,
    ...(places
      ? [
          `4. overlays: Ctrl+I, pick the FIRST frame, tick "Image Sequence", Import; drag to the track/time: ${places}.`,
        ]
      : []),
    `Ctrl+S. If the XML import fails: File > Import ${files.edl} (cuts only).`,
  ];
  return handed(
    `Premiere Pro ${version ?? ''} ${running ? 'is open' : 'is starting'}. Premiere runs no script from outside, so the import is by UI.`,
    `NEXT (premiere.edit skill, "Dorvane import"): ${steps.join(' ')}`,
  );
}

export async function runCapCut(
  { files }: InterchangePackage,
  { version, drafts }: CapCutApp,
  cutVideo: string | null,
): Promise<HandOffResult> {
  const isSealed = (await capcutDraftFormat(drafts)) === 'encrypted';
  const captions = files.srt
    ? `3. Captions (top toolbar) -> Import captions / "Import file" -> screen.pickfile ${files.srt} -> the cues land on a caption track, editable and styleable in CapCut. Do NOT use CapCut's Auto captions: Dorvane's transcript is the source of truth.`
    : '3. (captions are off)';
  const steps = [
    cutVideo
      ? `1. the cut video is ${cutVideo}.`
      : '1. first make the cut video in Dorvane with the captions OFF (it keeps the cuts, reframe, overlays and music), and use that file.',
    '2. app.open CapCut -> New project -> Import -> the cut video -> drag it to the timeline.',
    captions,
    '4. Export (top right) -> 1080p, 30 fps, MP4.',
  ];
  return handed(
    `CapCut ${version ?? ''} has no timeline import (no XML/EDL) and its drafts are ${isSealed ? 'encrypted' : 'an undocumented format'}, so Dorvane never writes them. The cut is made in Dorvane and CapCut gets the result plus the real captions.`,
    `NEXT (capcut.edit skill, "Dorvane import"): ${steps.join(' ')}`,
  );
}

export function runExpress({ files }: InterchangePackage, video: string | null): HandOffResult {
  const steps = [
    video ? `1. the video is ${video}.` : '1. first export the edit in Dorvane WITH captions on (MP4).',
    `2. In the user's Chrome open ${outsideAddress('adobeExpress')} -> Create -> Video -> Upload media -> the MP4 (page.attach).`,
    `3. Make the design changes the user asked for; Download -> MP4. Captions file for reference: ${files.srt ?? 'none'}.`,
  ];
  return handed(
    "Adobe Express is a website and imports no captions file, so the captions are burned into Dorvane's own render and Express adds the design.",
    `NEXT (adobe.express skill, "Dorvane video"): ${steps.join(' ')}`,
  );
}
