// What has no record of the settings of dictation, and of where its text goes.
import { LOCAL_MODELS } from '../../../../shared/transcription/local-models.ts';
import { choice, toggle } from './builders.ts';
import type { SettingEntry } from './entry.ts';
import { languagesSetting } from './spoken-languages.ts';

export const DICTATION_SETTINGS: readonly SettingEntry[] = [
  languagesSetting,
  choice({
    id: 'offline.model',
    label: 'Offline dictation quality',
    pane: 'voice-and-languages',
    names: 'offline',
    options: LOCAL_MODELS.map(({ id, label }) => ({ value: id, label })),
    read: ({ localModel }) => localModel || (LOCAL_MODELS[0]?.id ?? ''),
    write: (localModel) => ({ localModel }),
    note: 'It downloads the first time dictation goes offline, or now from Settings → Voice & languages.',
  }),
  choice({
    id: 'delivery.method',
    label: 'Type instead of paste',
    pane: 'delivery',
    names: 'how text is put in|type instead of paste|paste|type (?:it )?key by key',
    options: [
      { value: 'type', label: 'On', also: 'typing, type it, type key by key, yes, true' },
      { value: 'paste', label: 'Off', also: 'pasting, paste in one go, no, false' },
    ],
    read: ({ deliveryMode }) => deliveryMode,
    write: (deliveryMode) => ({ deliveryMode }),
  }),
  toggle({
    id: 'delivery.keepOnClipboard',
    label: 'Keep your dictation on the clipboard',
    pane: 'delivery',
    names: 'keep (?:my |the )?dictation on the clipboard|restore (?:my )?clipboard',
    // The stored key says the opposite: whether what was there before comes back.
    read: ({ clipboardRestore }) => !clipboardRestore,
    write: (keep) => ({ clipboardRestore: !keep }),
  }),
];
