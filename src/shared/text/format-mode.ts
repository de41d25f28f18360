// The layouts that a dictation can be written in, and the kinds of place that it can go to.

export type ListMode = 'bullets' | 'numbered' | 'checklist';
export const FORMAT_MODES = [
  'prose',
  'bullets',
  'numbered',
  'checklist',
  'email',
  'code',
  'caption',
  'literal',
] as const;
export type FormatMode = (typeof FORMAT_MODES)[number];

export type SurfaceKind =
  | 'code'
  | 'terminal'
  | 'chat'
  | 'email'
  | 'notes'
  | 'files'
  | 'browser'
  | 'search'
  | 'unknown';
