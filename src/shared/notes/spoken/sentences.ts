// Where one thing that was said ends and the next begins, and which words keep a thought a plain note.
import { anySpelling } from '../../language/arabic.ts';

const BREAKS = [
  /[\s,;.]*\b(?:new note|another note|next note|one more thing|also note)\b[\s,:.-]*/gi,
  new RegExp(
    String.raw`[\s,;.،]*(?<!\p{L})(?:${anySpelling('ملاحظة تانية|ملاحظة ثانية|حاجة تانية|وكمان ملاحظة')})(?!\p{L})[\s,:.،-]*`,
    'gu',
  ),
];

/** The parts between "new note", "another note" and the like. */
export function splitAtBreaks(text: string): string[] {
  let parts = [text];
  for (const pattern of BREAKS) parts = parts.flatMap((part) => part.split(pattern));
  return parts.map((part) => part.trim()).filter(Boolean);
}

const NOTE_CUES = [
  /^notes?\s*:|\b(?:notes? to self|(?:make|take) a note|note (?:that|down)|jot (?:this )?down|for the record|write (?:this )?down)\b/i,
  new RegExp(
    `(?<!\\p{L})(?:(?:${anySpelling('اكتب|سجل|دون|اعمل')}) (?:${anySpelling('لي')} )?${anySpelling('ملاحظة')}|${anySpelling('ملاحظة')} ?:)`,
    'u',
  ),
];

/** "Note to self: buy milk tomorrow" asks for no reminder. */
export function isPlainNote(text: string): boolean {
  return NOTE_CUES.some((cue) => cue.test(text));
}
