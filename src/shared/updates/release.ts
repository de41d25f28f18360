// One release of the shipped release notes.

export interface ReleaseSection {
  /** Empty for what stands under no heading. */
  heading: string;
  bullets: string[];
  /** Paragraphs and code blocks, in order. */
  prose: string[];
  /** The entries of `prose` that are code. */
  code?: string[];
}

export interface Release {
  version: string;
  /** As written; it is not parsed. */
  date: string;
  sections: ReleaseSection[];
}
