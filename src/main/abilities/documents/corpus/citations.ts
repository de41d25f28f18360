// How a text cites its sources: "[S1 p4]".

const PAGE_WORD = String.raw`(?:(?:page|pg|pp|p)\.?\s*)?`;
/** Where several folders were searched, each stands before the file: "[Acme, S1 p2]". */
export const CITATION = new RegExp(
  String.raw`\[(?:[^\[\]]+,)?\s*(S\d+)(?:\s*,\s*|\s+)${PAGE_WORD}(\d+)\s*\]`,
  'gi',
);
