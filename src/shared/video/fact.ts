// A fact: one line that a video may show, taken from what the video is made from.

/** "meta" is about the source itself, such as its title or its date. */
export const KINDS = ['num', 'claim', 'def', 'quote', 'meta'] as const;
export type FactKind = (typeof KINDS)[number];

export interface Fact {
  /** "f" and the position in the list, from 1. */
  id: string;
  /** What it is about; "-" when that is no single thing. */
  entity: string;
  kind: FactKind;
  text: string;
  value?: number;
  unit?: string;
  /** Who said a quote. */
  author?: string;
  /** What has to be so for it to be true. Whoever plans the video decides that. */
  onlyIf?: string;
  /** Where it stands in the list that it comes from, or by its size among the rows of its table. */
  place?: number;
  tags?: string[];
}
