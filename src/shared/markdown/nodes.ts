// What parsed Markdown is made of.
import type { HighlightColor } from './highlight.ts';

export type InlineRun =
  | { t: 'text'; v: string }
  /** A soft one only ends a line of the source, which a document may run on. */
  | { t: 'br'; soft?: true }
  | { t: 'code'; v: string }
  | { t: 'link'; href: string; c: InlineRun[] }
  /** `src` may be any address or path. Its words are never empty. */
  | { t: 'image'; src: string; alt: string }
  | { t: 'mark'; color: HighlightColor; c: InlineRun[] }
  | { t: 'strong' | 'em' | 'del'; c: InlineRun[] };

export type MarkdownBlock =
  | { type: 'p'; c: InlineRun[] }
  /** From 1 to 6. */
  | { type: 'h'; level: number; c: InlineRun[] }
  | { type: 'code'; lang: string; text: string }
  | { type: 'hr' }
  | { type: 'quote'; blocks: MarkdownBlock[] }
  /** A row may hold more or fewer cells than the head. */
  | {
      type: 'table';
      head: InlineRun[][];
      rows: InlineRun[][][];
      /** The columns set to the right, "---:". */ right?: boolean[];
      /** And those set in the middle, ":-:". */ middle?: boolean[];
    }
  | { type: 'list'; ordered: boolean; start: number; items: MarkdownBlock[][] };
