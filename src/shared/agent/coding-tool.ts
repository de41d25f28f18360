// A coding agent or code editor that is installed, as the pages see it.

export interface CodingToolView {
  id: string;
  /** A coding agent takes jobs; an editor opens folders. */
  kind: 'agent' | 'editor';
  label: string;
  /** Empty when it does not say. */
  version: string;
}
