// Cuts a long text into windows that are cleaned side by side, so that no answer runs into the token cap.
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { CLEANUP_WINDOW_CHARS } from '../budgets.ts';
import { SEAM_CONTEXT_CHARS } from '../incremental/slices.ts';

/** The last window may be this much longer, which spares a request for a few words. */
const LAST_WINDOW_STRETCH = 1.4;

/** Where to cut, best first: a blank line, a line break, a sentence end, any white space. */
const BREAKS = [/\n\s*\n/g, /\n/g, /[.!?؟…]["')\]]*\s+/g, /\s+/g];

export interface CleanupWindow {
  text: string;
  /** The white space between it and the next window. */
  separator: string;
}

function bestCut(head: string, least: number): number {
  for (const pattern of BREAKS) {
    const last = [...head.matchAll(pattern)].at(-1);
    const end = last ? last.index + last[0].length : 0;
    if (end >= least) return end;
  }
  return head.length;
}

/** One window for a text that is short enough to be cleaned whole. */
export function cleanupWindows(text: string, size = CLEANUP_WINDOW_CHARS): CleanupWindow[] {
  const windows: CleanupWindow[] = [];
  let rest = text;
  while (rest.length >= Math.round(size * LAST_WINDOW_STRETCH)) {
    const cut = bestCut(cutText(rest, size), size / 2);
    const window = rest.slice(0, cut).trimEnd();
    const next = rest.slice(cut).trimStart();
    windows.push({ text: window, separator: rest.slice(window.length, rest.length - next.length) });
    rest = next;
  }
  return rest ? [...windows, { text: rest, separator: '' }] : windows;
}

/** The end of a window, in whole words, as context for the next. */
export function contextTail(text: string): string {
  const line = collapseSpaces(text);
  return line.length > SEAM_CONTEXT_CHARS ? line.slice(-SEAM_CONTEXT_CHARS).replace(/^\S* /, '') : line;
}
