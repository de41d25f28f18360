// What later features lend to edits of footage.
import { Slot } from '../../../shared/basics/slot.ts';
import type { Said } from '../../../shared/language/said.ts';
import type { EDL } from '../../../shared/video/footage/edl.ts';
import type { TranscriptWords } from '../../../shared/video/footage/resolve-edl.ts';
import type { ToolResult } from '../../agent/tools/tool.ts';
import type { Editor } from '../video-projects/routing/editors.ts';
import type { MusicLimits, MusicPick } from '../video-projects/slots.ts';

/** Takes an edit on into another program. */
export const editorHandOff = new Slot<{
  /** The key of the editor that a name means, or null. */
  appKeyOf(name: string): Editor | null;
  sendToApp(
    edl: EDL,
    app: Editor,
    options: { signal: AbortSignal; progress: (status: Said) => void },
  ): Promise<ToolResult>;
}>('editorHandOff');

/** Whether a sound keeps time, as songs do and nobody who talks. */
export const hasBeat = new Slot<(path: string, signal?: AbortSignal) => Promise<boolean>>('hasBeat');

/** Chooses music that fits an edit, from the sound library. */
export const pickMusicForEdl = new Slot<
  (edl: EDL, options: MusicLimits & { words: TranscriptWords; request: string }) => Promise<MusicPick>
>('pickMusicForEdl');
