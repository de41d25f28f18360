// Quotes that stand out in a document: notes, tips and warnings.
import type { InlineRun, MarkdownBlock } from '../markdown/nodes.ts';
import { anyPhrase } from '../text/word-sets.ts';

const CALLOUTS = {
  note: { label: 'Note', arabic: 'ملاحظة', color: '2B6CB0', soft: 'EBF4FB' },
  tip: { label: 'Tip', arabic: 'نصيحة', color: '2F855A', soft: 'EDF7F0' },
  important: { label: 'Key point', arabic: 'نقطة مهمة', color: '6B46C1', soft: 'F2EEFB' },
  warning: { label: 'Warning', arabic: 'تنبيه', color: 'B7791F', soft: 'FDF6E7' },
  caution: { label: 'Caution', arabic: 'تحذير', color: 'C53030', soft: 'FDECEC' },
} as const;

export type CalloutKind = keyof typeof CALLOUTS;

interface Callout {
  kind: CalloutKind;
  /** Shown above the text. */
  label: string;
  /** Without its opening. */
  blocks: MarkdownBlock[];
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

const MARKER = /^\[!(note|tip|important|warning|caution)\]\s*/i;
const COLON = String.raw`\s*[:：]\s*`;
const LABEL = new RegExp(`^(${anyPhrase(KIND_OF_LABEL.keys())})(${COLON})?$`, 'i');
const AFTER_LABEL = new RegExp(`^${COLON}`);

/** "[!TIP]", "**Tip:**" or "**Tip**:", and the text after it. */
function readOpening([first, ...rest]: readonly InlineRun[]): { word: string; rest: InlineRun[] } | null {
  const withoutStart = (pattern: RegExp, runs: readonly InlineRun[]): InlineRun[] => {
    const [next, ...others] = runs;
    return next?.t === 'text' ? [{ t: 'text', v: next.v.replace(pattern, '') }, ...others] : [...runs];
  };
  if (first?.t === 'text') {
    const word = MARKER.exec(first.v)?.[1];
    return word ? { word, rest: withoutStart(MARKER, [first, ...rest]) } : null;
  }
  const [only] = first?.t === 'strong' && first.c.length === 1 ? first.c : [];
  const [, word, colon] = (only?.t === 'text' && LABEL.exec(only.v)) || [];
  if (!word) return null;
  if (colon) return { word, rest: withoutStart(/^\s+/, rest) };
  const [next] = rest;
  return next?.t === 'text' && AFTER_LABEL.test(next.v)
    ? { word, rest: withoutStart(AFTER_LABEL, rest) }
    : null;
}

const isEmpty = (run: InlineRun | undefined) => run?.t === 'br' || (run?.t === 'text' && !run.v.trim());

/** Takes what a quote holds. */
export function readCallout(quoted: readonly MarkdownBlock[], arabic = false): Callout | null {
  const [first, ...others] = quoted;
  const opening = first?.type === 'p' ? readOpening(first.c) : null;
  const kind = opening && KIND_OF_LABEL.get(opening.word.toLowerCase().replace(/\s+/g, ' '));
  if (!kind) return null;
  const text = opening.rest.slice(
    Math.max(
      0,
      opening.rest.findIndex((run) => !isEmpty(run)),
    ),
  );
  const { label, arabic: arabicLabel } = CALLOUTS[kind];
  const blocks: MarkdownBlock[] = text.every(isEmpty) ? others : [{ type: 'p', c: text }, ...others];
  return { kind, label: arabic ? arabicLabel : label, blocks };
}

/** Six hexadecimal digits each: the strong colour, and the ground that it stands on. */
export function calloutColors(kind: CalloutKind): { color: string; soft: string } {
  const { color, soft } = CALLOUTS[kind];
  return { color, soft };
}
