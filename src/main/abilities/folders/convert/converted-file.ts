// What a file, a page or a text becomes before it is kept in a folder.

import type { Said } from '../../../../shared/language/said.ts';

export interface ConvertedPart {
  /** Such as "page 7" or "sheet Q1, rows 82-161". */
  label: Said;
  markdown: string;
  /** "ocr" when its words were read off a picture. */
  via?: 'ocr' | 'text';
}

export interface ConvertedFile {
  title: string;
  kind: string;
  parts: ConvertedPart[];
  /** Full sentences for the person and the agent. */
  notes: string[];
}
