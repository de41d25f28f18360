// What Ask needs of Google Docs. The saver and the reader fill it.
import type { AskedDocument } from '../../../shared/ask/action-words.ts';
import { Slot } from '../../../shared/basics/slot.ts';

export interface GoogleDocResult {
  ok: boolean;
  /** A sentence for the user, whose placeholders `values` fill. */
  message: string;
  values?: Record<string, string | number>;
  url?: string;
}

export const googleDocs = new Slot<{
  save(doc: { title: string; markdown: string }): Promise<GoogleDocResult>;
  /** Finds the document and reads it out. */
  readAloud(asked: AskedDocument): Promise<GoogleDocResult>;
}>('googleDocs');
