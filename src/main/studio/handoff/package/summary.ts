// What is in a package, for the agent.
import { counted } from '../../../../shared/text/strings.ts';
import type { InterchangePackage } from './export-interchange.ts';

const DUCKING = ' (ducking is not carried over: lower it under speech by hand if needed)';

export function packageSummary({ dir, timeline, files }: InterchangePackage): string {
  const { name, clips, totalFrames, fps, width, height, reframe, captions, overlays, music } = timeline;
  const seconds = (totalFrames / fps).toFixed(1);
  const cues = captions.length
    ? `${captions.length} cues from the transcript`
    : 'none (captions are off or there were no words)';
  const missing = timeline.missingOverlays.length
    ? `; not rendered yet: ${timeline.missingOverlays.join(', ')}`
    : '';
  const heard = music ? `${music.name} on A2 at ${music.gainDb} dB${music.duck ? DUCKING : ''}` : 'none';
  const paths = Object.entries(files).flatMap(([key, path]) =>
    path && key !== 'result' ? `  ${key}: ${path}` : [],
  );
  return [
    `Timeline "${name}": ${clips.length} pieces, ${seconds}s, ${width}x${height} @ ${fps} fps, ${reframe}.`,
    `Captions: ${cues}.`,
    `Overlays: ${counted(overlays.length, 'PNG sequence')} on V2+${missing}.`,
    `Music: ${heard}.`,
    `Folder: ${dir}`,
    ...paths,
  ].join('\n');
}
