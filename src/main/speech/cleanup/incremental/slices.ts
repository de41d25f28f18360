// Which stretch of a running transcript can be cleaned while the user is still speaking.

/** How much of the cleaned text is handed to the model as what came before. */
export const SEAM_CONTEXT_CHARS = 240;
/** The least text worth cleaning early, and the least worth reusing at the release. */
export const MIN_PREFIX_CHARS = 60;
const MIN_SLICE_CHARS = 40;

export const SENTENCE_END = String.raw`[.!?…؟]["'“”‘’)\]]*`;
const SETTLING_BREAK = new RegExp(String.raw`(?:${SENTENCE_END}\s+|\n\s*\n)(?=\S)`, 'g');

/** What has been cleaned so far. */
export interface EarlyCleanup {
  /** The start of the transcript that `cleaned` stands for. */
  raw: string;
  cleaned: string;
  polished: boolean;
}

export interface EarlySlice {
  /** The whole settled text. */
  raw: string;
  /** The part of it that is still to be cleaned. */
  slice: string;
  /** The end of the cleaned text that the slice continues. */
  before: string;
  appends: boolean;
}

/** Where the settled part ends. The last sentence may still change, so it counts only once more text follows. */
export function settledCut(text: string): number {
  const last = [...text.matchAll(SETTLING_BREAK)].at(-1);
  return last ? last.index + last[0].length : 0;
}

export function settledPrefix(text: string): string {
  return text.slice(0, settledCut(text)).trim();
}

/** `attemptedRaw` keeps a slice that failed from being sent again for the same settled text. */
export function nextSlice(
  text: string,
  record: Omit<EarlyCleanup, 'polished'> | null,
  attemptedRaw = '',
): EarlySlice | null {
  const raw = settledPrefix(text);
  if (raw === attemptedRaw) return null;
  if (!record || !raw.startsWith(record.raw)) {
    return raw.length < MIN_PREFIX_CHARS ? null : { raw, slice: raw, before: '', appends: false };
  }
  const slice = raw.slice(record.raw.length).trim();
  if (slice.length < MIN_SLICE_CHARS) return null;
  return { raw, slice, before: record.cleaned.slice(-SEAM_CONTEXT_CHARS), appends: true };
}
