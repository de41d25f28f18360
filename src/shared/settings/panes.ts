// The panes of the Settings page, in order. A pane opens at "#/settings/" followed by its key.

export const SETTINGS_PANES = [
  { key: 'keys', title: 'Keys' },
  { key: 'voice-and-languages', title: 'Voice & languages' },
  { key: 'text', title: 'Text' },
  { key: 'delivery', title: 'Delivery' },
  { key: 'agent', title: 'Agent' },
  { key: 'appearance', title: 'Appearance' },
  { key: 'sounds', title: 'Sounds' },
  { key: 'account', title: 'Account' },
  { key: 'privacy', title: 'Privacy' },
  { key: 'updates', title: 'Updates' },
  { key: 'help', title: 'Help' },
  { key: 'advanced', title: 'Advanced' },
] as const;

export type SettingsPane = (typeof SETTINGS_PANES)[number];
