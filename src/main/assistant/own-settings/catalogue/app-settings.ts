// What has no record of the settings of the program as a whole, and of meetings.
import { uiLanguageOf } from '../../../../shared/settings/settings.ts';
import { choice, guarded } from './builders.ts';
import type { SettingEntry } from './entry.ts';

export const APP_SETTINGS: readonly SettingEntry[] = [
  choice({
    id: 'app.language',
    label: 'App language',
    pane: 'appearance',
    names: '(?:apps?|interface) language|switch the app to|dorvane in (?:arabic|english)',
    options: [
      { value: 'en', label: 'English', also: 'انجليزي, الإنجليزية' },
      { value: 'ar', label: 'العربية (Arabic)', also: 'arabic, عربي, العربية' },
    ],
    read: uiLanguageOf,
    write: (uiLanguage) => ({ uiLanguage }),
  }),
  guarded(
    choice({
      id: 'meetings.autoDetect',
      label: 'When a call is detected',
      pane: 'meetings',
      names: 'meeting notes?|meet mode|when a call starts',
      options: [
        { value: 'ask', label: 'Ask me', also: 'offer' },
        {
          value: 'on',
          label: 'Start recording',
          also: 'take notes without asking, always, automatically, auto',
        },
        { value: 'off', label: 'Do nothing', also: "off, no, never, don't" },
      ],
      read: ({ meet }) => meet.autoDetect ?? 'ask',
      write: (autoDetect, { meet }) => ({ meet: { ...meet, autoDetect } }),
    }),
    { loosens: (after) => after === 'on', allows: 'let Dorvane take notes of every call without asking' },
  ),
];
