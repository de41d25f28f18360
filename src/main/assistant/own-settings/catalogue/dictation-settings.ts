// What the agent may change of dictation: what is heard, how it is written, and where it goes.
import { TEXT_SETTINGS } from '../../../../shared/settings/records/text.ts';
import { LOCAL_MODELS } from '../../../../shared/transcription/local-models.ts';
import { choice, entriesOf, guarded, toggle } from './builders.ts';
import type { SettingEntry } from './entry.ts';
import { languagesSetting } from './spoken-languages.ts';

export const DICTATION_SETTINGS: readonly SettingEntry[] = [
  ...entriesOf(TEXT_SETTINGS),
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
];

export const DELIVERY_SETTINGS: readonly SettingEntry[] = [
  choice({
    id: 'delivery.method',
    label: 'How text is put in',
    pane: 'delivery',
    names: 'type instead of paste|paste|type (?:it )?key by key',
    options: [
      { value: 'paste', label: 'Paste in one go', also: 'pasting' },
      { value: 'type', label: 'Type key by key', also: 'typing, type it' },
    ],
    read: ({ deliveryMode }) => deliveryMode,
    write: (deliveryMode) => ({ deliveryMode }),
  }),
  guarded(
    choice({
      id: 'delivery.pressEnter',
      label: 'Press Enter after inserting',
      pane: 'delivery',
      names: 'press(?:es)? enter|submit',
      options: [
        { value: 'never', label: 'Never' },
        { value: 'spoken', label: 'When I say so', also: 'when i say' },
        { value: 'always', label: 'Always' },
      ],
      read: ({ submitMode }) => submitMode,
      write: (submitMode) => ({ submitMode }),
    }),
    { loosens: (after) => after === 'always', allows: 'send what you dictate into a chat at once' },
  ),
  choice({
    id: 'delivery.target',
    label: 'Where the text lands',
    pane: 'delivery',
    names: 'where (?:the )?text lands|where i started',
    options: [
      { value: 'current', label: 'Where I am now', also: 'where i am, now' },
      { value: 'start', label: 'Where I started', also: 'started' },
    ],
    read: ({ pasteTarget }) => pasteTarget,
    write: (pasteTarget) => ({ pasteTarget }),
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
  toggle({
    id: 'delivery.dorvaneClipboard',
    label: 'Dorvane’s own clipboard',
    pane: 'delivery',
    names: 'dorvanes? (?:own )?clipboard',
    read: ({ transcriptClipboard }) => transcriptClipboard,
    write: (transcriptClipboard) => ({ transcriptClipboard }),
  }),
];
