// What the tools for single changes read of a call, so that what they don't know is named and not passed over.

/** Which recording or edit is meant. */
export const EDIT_FIELDS = ['media', 'path', 'file', 'id'] as const;

export const CHANGE_FIELDS = {
  cut: ['silences', 'fillers', 'words', 'every', 'from', 'to', 'keep', 'undo', 'min_ms'],
  captions: ['on', 'style', 'position', 'size', 'at', 'text', 'lines'],
  reframe: ['format', 'fit', 'focus', 'turn'],
  overlay: [
    'kind',
    'name',
    'title',
    'text',
    'size',
    'value',
    'label',
    'suffix',
    'image',
    'at',
    'from',
    'to',
    'position',
    'pos',
    'remove',
  ],
  audio: ['music', 'music_level', 'volume', 'mute', 'sfx', 'words', 'from', 'to'],
} as const;

export type ChangeName = keyof typeof CHANGE_FIELDS;

export const CHANGE_NAMES: readonly ChangeName[] = ['cut', 'captions', 'reframe', 'overlay', 'audio'];
