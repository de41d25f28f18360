// Quotes that stand out in a document: notes, tips and warnings.
import { anyPhrase } from '../text/word-sets.ts';

const CALLOUTS = {
  note: { label: 'Note', arabic: 'ملاحظة', color: '2B6CB0', soft: 'EBF4FB' },
  tip: { label: 'Tip', arabic: 'نصيحة', color: '2F855A', soft: 'EDF7F0' },
  important: { label: 'Key point', arabic: 'نقطة مهمة', color: '6B46C1', soft: 'F2EEFB' },
  warning: { label: 'Warning', arabic: 'تنبيه', color: 'B7791F', soft: 'FDF6E7' },
  caution: { label: 'Caution', arabic: 'تحذير', color: 'C53030', soft: 'FDECEC' },
} as const;

export type CalloutKind = keyof typeof CALLOUTS;

interface CalloutSpec {
  kind: CalloutKind;
  /** Shown above the text. */
  label: string;
  /** Inline Markdown, which may be empty. */
  text: string;
}

/** What a writer may call a callout, in lower case. */
const KIND_OF_LABEL = new Map<string, CalloutKind>([
  ['note', 'note'],
  ['tip', 'tip'],
  ['important', 'important'],
  ['key point', 'important'],
  ['warning', 'warning'],
  ['caution', 'caution'],
  ['ملاحظة', 'note'],
  ['نصيحة', 'tip'],
  ['تنبيه', 'warning'],
  ['تحذير', 'caution'],
  ['مهم', 'important'],
]);

const LABEL = anyPhrase(KIND_OF_LABEL.keys());
/** "[!TIP]", "**Tip:**" or "**Tip**:". */
const OPENING = new RegExp(
  String.raw`^(?:\[!(?<marker>note|tip|important|warning|caution)\]|\*\*(?<inside>${LABEL})\s*[:：]\s*\*\*|\*\*(?<before>${LABEL})\*\*\s*[:：])\s*`,
  'i',
);

export function readCallout(text: string, arabic = false): CalloutSpec | null {
  const quote = text.trim();
  const opening = OPENING.exec(quote);
  const { marker, inside, before } = opening?.groups ?? {};
  const word = (marker ?? inside ?? before ?? '').toLowerCase().replace(/\s+/g, ' ');
  const kind = KIND_OF_LABEL.get(word);
  if (!opening || !kind) return null;
  const { label, arabic: arabicLabel } = CALLOUTS[kind];
  return { kind, label: arabic ? arabicLabel : label, text: quote.slice(opening[0].length) };
}

/** Six hexadecimal digits each: the strong colour, and the ground that it stands on. */
export function calloutColors(kind: CalloutKind): { color: string; soft: string } {
  const { color, soft } = CALLOUTS[kind];
  return { color, soft };
}
