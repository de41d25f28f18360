// What the agent may change of itself: its voice, how much it asks, and how it works and answers.
import {
  AGENT_MODES,
  SECURITY_LEVELS,
  securityLevel,
  securityPatch,
} from '../../../../shared/agent/safety/approval-levels.ts';
import { choice, guarded, number, toggle } from './builders.ts';
import type { SettingEntry } from './entry.ts';
import type { SettingValue } from '../../../../shared/settings/setting.ts';
import { named } from './names.ts';

const NOT_A_MEASURE = '(?! (?:speed|volume|loudness))';
/** The levels, from the one that asks most. */
const MOST_FIRST: readonly SettingValue[] = ['every', 'sends', 'money'];

export const VOICE_SETTINGS: readonly SettingEntry[] = [
  toggle({
    id: 'agent.voice',
    label: 'Speak out loud',
    pane: 'voice-and-languages',
    names: [
      'speak(?:s|ing)? (?:(?:out )?aloud|out loud)|talks? back|mute yourself|stop talking|work silently',
      `agents? voice${NOT_A_MEASURE}`,
      `(?:your|its|the agents?) (?:voice|talking|speaking)${NOT_A_MEASURE}`,
    ].join('|'),
    read: ({ agentVoice }) => agentVoice,
    write: (agentVoice) => ({ agentVoice }),
  }),
  number({
    id: 'agent.voiceSpeed',
    label: 'How fast it talks',
    pane: 'voice-and-languages',
    names: 'voice speed|talks? (?:faster|slower)|speaking speed|how fast it talks',
    min: 0.5,
    max: 2,
    step: 0.05,
    unit: '×',
    read: ({ agentVoiceSpeed }) => agentVoiceSpeed,
    write: (agentVoiceSpeed) => ({ agentVoiceSpeed }),
  }),
  number({
    id: 'agent.voiceVolume',
    label: 'How loud it talks',
    pane: 'voice-and-languages',
    names: 'voice (?:volume|loudness)|talks? (?:louder|quieter)|how loud it talks',
    min: 0.2,
    max: 2,
    step: 0.05,
    unit: '×',
    read: ({ agentVoiceVolume }) => agentVoiceVolume,
    write: (agentVoiceVolume) => ({ agentVoiceVolume }),
  }),
  choice({
    id: 'agent.voiceDetail',
    label: 'How much it reads out',
    pane: 'voice-and-languages',
    names: String.raw`reads? (?:aloud|out)\b.*\b(?:all|everything|headline|brief|whole)|how much (?:it )?reads?`,
    options: [
      { value: 'brief', label: 'Just the headline', also: 'short, headline, first line' },
      { value: 'full', label: 'The whole answer', also: 'all, everything, whole' },
    ],
    read: ({ agentVoiceDetail }) => agentVoiceDetail,
    write: (agentVoiceDetail) => ({ agentVoiceDetail }),
  }),
];

const ofMode = (id: 'agent' | 'ask') => AGENT_MODES.find((mode) => mode.id === id)?.label ?? id;
const ofLevel = (id: 'sends' | 'every' | 'money') =>
  SECURITY_LEVELS.find((level) => level.id === id)?.label ?? id;

const namesNotifications = named('notifications?');
const namesWatching = named('watch');

export const AGENT_SETTINGS: readonly SettingEntry[] = [
  guarded(
    toggle({
      id: 'agent.askFirst',
      label: 'Agent asks before sending or changing files',
      pane: 'agent',
      names: 'asks? (?:me )?(?:first|before)|how much it asks',
      read: (settings) => securityLevel(settings) !== 'money',
      write: (on) => (on ? { agentAskFirst: true } : { agentAskFirst: false, agentSecurity: 'balanced' }),
    }),
    { loosens: (after) => after === false, allows: 'ask you only before payments and deletes' },
  ),
  guarded(
    choice({
      id: 'agent.mode',
      label: 'Ask mode or Agent mode',
      pane: 'agent',
      names: 'ask mode|agent mode|only (?:reads?|answers?)',
      options: [
        { value: 'agent', label: ofMode('agent'), also: 'agent mode, do the work, act' },
        { value: 'ask', label: ofMode('ask'), also: 'ask mode, read only, only answer, answer only' },
      ],
      read: ({ agentMode }) => agentMode,
      write: (agentMode) => ({ agentMode }),
    }),
    { loosens: (after) => after === 'agent', allows: 'do the work itself, and not only answer' },
  ),
  guarded(
    choice({
      id: 'agent.security',
      label: 'When the agent asks you first',
      pane: 'agent',
      names: 'security level|when (?:it|the agent) asks|ask before (?:every|each) (?:action|step)',
      options: [
        { value: 'sends', label: ofLevel('sends'), also: 'sending, default, balanced' },
        {
          value: 'every',
          label: ofLevel('every'),
          also: 'everything, every action, each step, strict',
        },
        {
          value: 'money',
          label: ofLevel('money'),
          also: 'payments, payments and deletes, less, rarely',
        },
      ],
      read: securityLevel,
      write: securityPatch,
    }),
    {
      loosens: (after, before) => MOST_FIRST.indexOf(after) > MOST_FIRST.indexOf(before),
      allows: 'ask you less often before it acts',
    },
  ),
  toggle({
    id: 'agent.notifications',
    label: 'Notifications when a job finishes',
    pane: 'agent',
    names: (text) => namesNotifications(text) && !namesWatching(text),
    read: ({ agentNotify }) => agentNotify,
    write: (agentNotify) => ({ agentNotify }),
  }),
  toggle({
    id: 'agent.terminal',
    label: 'Show me the terminal',
    pane: 'agent',
    names: 'show (?:me )?the terminal|terminal windows?|visible terminal',
    read: ({ agentShowTerminal }) => agentShowTerminal,
    write: (agentShowTerminal) => ({ agentShowTerminal }),
  }),
  toggle({
    id: 'agent.background',
    label: "Work in the background (don't take over my screen)",
    pane: 'agent',
    names: 'work(?:ing)? in the background|background work|tak(?:e|ing) over my screen',
    read: ({ agentBackground }) => agentBackground,
    write: (agentBackground) => ({ agentBackground }),
  }),
  toggle({
    id: 'agent.away',
    label: "Use the screen only when I'm away",
    pane: 'agent',
    names: 'when im away|when i step away',
    read: ({ agentScreenWhenAway }) => agentScreenWhenAway,
    write: (agentScreenWhenAway) => ({ agentScreenWhenAway }),
  }),
  choice({
    id: 'agent.manner',
    label: 'How the agent talks to you',
    pane: 'agent',
    names: 'manner|tone|warm|warmer|brisk',
    options: [
      { value: 'warm', label: 'Warm', also: 'friendly, friendlier' },
      { value: 'plain', label: 'Plain', also: 'neutral, normal' },
      { value: 'brisk', label: 'Brisk', also: 'terse, short, curt' },
    ],
    read: ({ agentManner }) => agentManner,
    write: (agentManner) => ({ agentManner }),
  }),
  choice({
    id: 'agent.length',
    label: "How long the agent's answers are",
    pane: 'agent',
    names: 'answers? (?:length|shorter|longer)|(?:shorter|longer) answers',
    options: [
      { value: 'short', label: 'Short', also: 'shorter, brief' },
      { value: 'full', label: 'Full', also: 'long, longer, everything' },
    ],
    read: ({ agentLength }) => agentLength,
    write: (agentLength) => ({ agentLength }),
  }),
  choice({
    id: 'agent.desktop',
    label: 'Which desktop the agent uses',
    pane: 'agent',
    names: 'which desktop|its own desktop|virtual desktop',
    options: [
      { value: 'here', label: 'This desktop', also: 'mine, same' },
      { value: 'own', label: 'Its own desktop', also: 'its own, separate' },
    ],
    read: ({ agentDesktop }) => agentDesktop,
    write: (agentDesktop) => ({ agentDesktop }),
  }),
];
