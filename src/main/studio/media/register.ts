// The agent's eyes and ears for media: what is said in videos, and what they show.
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import { clipStills } from '../video/model/pictures.ts';
import { clipTool } from './clips/clip-tool.ts';
import { framesTool } from './frames/frames-tool.ts';
import { pdfTool } from './pdf-pictures/pdf-tool.ts';
import { transcribeTool } from './recordings/transcribe-tool.ts';
import { youtubeTool } from './youtube/youtube-tool.ts';

export function registerMedia(): Unsubscribe {
  clipStills.fill(async (path, times, longestSide) => {
    const { grabStills } = await import('./frames/look-at-video.ts');
    return (await grabStills(path, times, longestSide)).map(({ dataUrl }) => dataUrl);
  });
  return registerTools([transcribeTool, youtubeTool, clipTool, framesTool, pdfTool]);
}
