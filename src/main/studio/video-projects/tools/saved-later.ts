// The answer of a tool that leaves the saving of a video to the program.
import { succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';

/** From here on the program itself sees to the file, and reports what becomes of it. */
export function savedLater(text: string): ToolResult {
  const claim = 'the video is being saved, on a card of its own';
  return { ...succeeded(text), readBack: { claim, proves: 'file', needle: 'video.mp4', isUnderWay: true } };
}
