// The agent's eyes and ears for media: what is said in videos, and what they show.
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import { clipTool } from './clips/clip-tool.ts';
import { framesTool } from './frames/frames-tool.ts';
import { pdfTool } from './pdf-pictures/pdf-tool.ts';
import { transcribeTool } from './recordings/transcribe-tool.ts';
import { youtubeTool } from './youtube/youtube-tool.ts';

export function registerMedia(): Unsubscribe {
  return registerTools([transcribeTool, youtubeTool, clipTool, framesTool, pdfTool]);
}
