// The layouts that a dictation can be written in, and the kinds of place that it can go to.

export type ListMode = 'bullets' | 'numbered' | 'checklist';
export type FormatMode = 'prose' | ListMode | 'email' | 'code' | 'caption' | 'literal';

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
