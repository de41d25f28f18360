// What can be asked of Word.
import type { CellsToSwap } from '../../documents/formats/word-cells.ts';
import type { TextFormat } from '../../documents/formats/word-letters.ts';
import type { TableCell } from '../../documents/formats/word-places.ts';
import type { PartToRemove } from '../../documents/formats/word-remove.ts';
import type { SuggestionsToSettle } from '../../documents/formats/word-suggestions.ts';

export interface WordParagraph {
  text: string;
  style?: string;
  /** Words of the paragraph whose look it takes. */
  like?: string;
  bold?: boolean;
}

/** Forgotten words must not change the look of everything, so that has to be asked for. */
export interface PlaceToFormat {
  find: string;
  all?: boolean;
}

export type WordRequest =
  | { action: 'read'; path: string; /** The number of the first paragraph. */ from?: number }
  | {
      action: 'append' | 'create';
      path: string;
      paragraphs: WordParagraph[];
      /** Words of the paragraph that they come after. Without them they stand at the end. */
      after?: string;
    }
  | {
      action: 'replace';
      path: string;
      find: string;
      replace: string;
      /** Left out, the text is found as it is written, and in other letters only where it is nowhere so. */
      matchCase?: boolean;
      /** The only place to change. */
      cell?: TableCell;
    }
  | {
      action: 'table';
      path: string;
      rows: string[][];
      /** Words of the row of a table that they are added below. Without them they become a table. */
      after?: string;
      /** In its place: words of the row that they are added above. */
      before?: string;
      style?: string;
      headerBold: boolean;
    }
  | ({ action: 'swap'; path: string } & CellsToSwap)
  | ({ action: 'remove'; path: string } & PartToRemove)
  | ({ action: 'accept' | 'reject'; path: string } & SuggestionsToSettle)
  | ({ action: 'format'; path: string } & PlaceToFormat & TextFormat)
  | { action: 'save'; path: string; as: string };

export type RequestFor<Action> = Extract<WordRequest, { action: Action }>;
