// What the agent may change of the program around it: how it looks, starts and sounds, and what it watches.
import { BAR_SCALE_MAX, BAR_SCALE_MIN, BAR_SCALE_STEP } from '../../../../shared/settings/bar-scale.ts';
import { SOUND_SETTINGS } from '../../../../shared/settings/records/sounds.ts';
import { uiLanguageOf } from '../../../../shared/settings/settings.ts';
import { choice, entriesOf, guarded, number, toggle } from './builders.ts';
import type { SettingEntry } from './entry.ts';

const SIZES = 'bigger|smaller|larger';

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
  toggle({
    id: 'bar.showAlways',
    label: 'Show the bar at all times',
    pane: 'appearance',
    names: '(?:show|hide) the bar|bar (?:always|at all times)',
    read: ({ showBarAlways }) => showBarAlways,
    write: (showBarAlways) => ({ showBarAlways }),
  }),
  toggle({
    id: 'agent.showAlways',
    label: 'Show the agent card at all times',
    pane: 'appearance',
    names: 'agent card(?! size)',
    read: ({ showAgentAlways }) => showAgentAlways,
    write: (showAgentAlways) => ({ showAgentAlways }),
  }),
  choice({
    id: 'bar.theme',
    label: 'Bar colours',
    pane: 'appearance',
    names: 'theme|colou?rs?|palette',
    options: [
      { value: 'graphite', label: 'Graphite' },
      { value: 'midnight', label: 'Midnight' },
      { value: 'ink', label: 'Ink' },
      { value: 'paper', label: 'Paper' },
      { value: 'pine', label: 'Pine' },
      { value: 'plum', label: 'Plum' },
    ],
    read: ({ barTheme }) => barTheme,
    write: (barTheme) => ({ barTheme }),
  }),
  number({
    id: 'bar.size',
    label: 'Bar size',
    pane: 'appearance',
    names: `bar (?:size|${SIZES})|(?:${SIZES}) bar`,
    min: BAR_SCALE_MIN,
    max: BAR_SCALE_MAX,
    step: BAR_SCALE_STEP,
    unit: '×',
    read: ({ barScale }) => barScale,
    write: (barScale) => ({ barScale }),
  }),
  number({
    id: 'agent.size',
    label: 'Agent card size',
    pane: 'appearance',
    names: `card (?:size|${SIZES})|(?:${SIZES}) (?:agent )?card`,
    min: BAR_SCALE_MIN,
    max: BAR_SCALE_MAX,
    step: BAR_SCALE_STEP,
    unit: '×',
    read: ({ agentScale }) => agentScale,
    write: (agentScale) => ({ agentScale }),
  }),
  choice({
    id: 'bar.position',
    label: 'Where the bar sits',
    pane: 'appearance',
    names: 'bar (?:position|follows?|stays?)|where the bar|pill',
    options: [
      { value: 'fixed', label: 'Stay put', also: 'stay, stays put, still' },
      { value: 'follow-caret', label: 'Follow the cursor', also: 'caret, text cursor, cursor' },
      { value: 'follow-cursor', label: 'Follow the mouse', also: 'mouse, pointer' },
    ],
    read: ({ pillPlacement }) => pillPlacement,
    write: (pillPlacement) => ({ pillPlacement }),
  }),
  toggle({
    id: 'startup.login',
    label: 'Launch Dorvane at login',
    pane: 'appearance',
    names:
      '(?:at|on|with) (?:log(?: )?in|start(?: )?up|windows)|starts? (?:with|when) (?:windows|the computer)',
    read: ({ launchAtLogin }) => launchAtLogin,
    write: (launchAtLogin) => ({ launchAtLogin }),
  }),
  toggle({
    id: 'startup.background',
    label: 'Keep jobs running in the background',
    pane: 'agent',
    names: 'in the background|background jobs?',
    read: ({ backgroundWorker }) => backgroundWorker,
    write: (backgroundWorker) => ({ backgroundWorker }),
  }),
  ...entriesOf(SOUND_SETTINGS),
  guarded(
    choice({
      id: 'meetings.autoDetect',
      label: 'When a call starts',
      pane: 'advanced',
      names: 'meeting notes?|meet mode|when a call starts',
      options: [
        { value: 'ask', label: 'Ask me', also: 'offer' },
        { value: 'on', label: 'Take notes without asking', also: 'always, automatically, auto' },
        { value: 'off', label: 'Off', also: "never, don't" },
      ],
      read: ({ meet }) => meet.autoDetect ?? 'ask',
      write: (autoDetect, { meet }) => ({ meet: { ...meet, autoDetect } }),
    }),
    { loosens: (after) => after === 'on', allows: 'take notes of every call without asking' },
  ),
  guarded(
    toggle({
      id: 'notifications.watch',
      label: 'Watch Windows notifications',
      pane: 'agent',
      names: 'watch (?:windows )?notifications',
      read: ({ watchNotifications }) => watchNotifications,
      write: (watchNotifications) => ({ watchNotifications }),
    }),
    { loosens: (after) => after === true, allows: 'read the notifications of your other apps' },
  ),
];
