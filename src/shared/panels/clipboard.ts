// The records of the transcript clipboard window.

export interface ClipboardEntry {
  id: string;
  text: string;
  timestamp: string;
  wordCount: number;
}

export interface ClipboardPasteResult {
  ok: boolean;
  clipboardOnly?: boolean;
}

export const PASTE_FAILED_NOTICE = 'Could not paste it there — it is on your clipboard.';

/** A paste that ended on the clipboard did not reach the user's field either. */
export function pasteFailed({ ok, clipboardOnly }: ClipboardPasteResult): boolean {
  return !ok || clipboardOnly === true;
}
