// An import that ends in review, as its page follows it.
import type { ImportRecord, MemoryItem } from './items.ts';

/** A line that was left out because it holds a credential. Its text never reaches a page. */
export interface BlockedLine {
  text: '';
  /** The kind, such as "a password". */
  reason: string;
}

export interface ImportProgress {
  run: ImportRecord;
  stage: 'opening' | 'reading' | 'signing-in' | 'parsing' | 'review' | 'failed' | 'cancelled';
  /** For the user. */
  message: string;
  /** How many items are there to review. */
  candidates: number;
  blocked: BlockedLine[];
}

/** What a pasted text would give. Nothing of it is stored. */
export interface PastePreview {
  candidates: MemoryItem[];
  blocked: BlockedLine[];
  notice: string | null;
}
