// What has no record of the agent's own settings: how much it asks, and what it may do.
import {
  AGENT_MODES,
  SECURITY_LEVELS,
  securityLevel,
  securityPatch,
} from '../../../../shared/agent/safety/approval-levels.ts';
import { choice, guarded, toggle } from './builders.ts';
import type { SettingEntry } from './entry.ts';
import type { SettingValue } from '../../../../shared/settings/setting.ts';

/** The levels, from the one that asks most. */
const MOST_FIRST: readonly SettingValue[] = ['every', 'sends', 'money'];

const ofMode = (id: 'agent' | 'ask') => AGENT_MODES.find((mode) => mode.id === id)?.label ?? id;
const ofLevel = (id: 'sends' | 'every' | 'money') =>
  SECURITY_LEVELS.find((level) => level.id === id)?.label ?? id;

export const AGENT_SETTINGS: readonly SettingEntry[] = [
  guarded(
    toggle({
      id: 'agent.askFirst',
      label: ofLevel('sends'),
      pane: 'agent',
      names: 'asks? (?:me )?(?:first|before)|how much it asks',
      read: (settings) => securityLevel(settings) !== 'money',
      write: (on) => (on ? { agentAskFirst: true } : { agentAskFirst: false, agentSecurity: 'balanced' }),
    }),
    { loosens: (after) => after === false, allows: 'let Dorvane ask you only before payments and deletes' },
  ),
  guarded(
    choice({
      id: 'agent.mode',
      label: "The agent's mode",
      pane: 'agent',
      names: 'ask mode|agent mode|only (?:reads?|answers?)',
      options: [
        { value: 'agent', label: ofMode('agent'), also: 'agent mode, do the work, act' },
        { value: 'ask', label: ofMode('ask'), also: 'ask mode, read only, only answer, answer only' },
      ],
      read: ({ agentMode }) => agentMode,
      write: (agentMode) => ({ agentMode }),
    }),
    { loosens: (after) => after === 'agent', allows: 'let Dorvane do the work itself, and not only answer' },
  ),
  guarded(
    choice({
      id: 'agent.security',
      label: 'When it asks you first',
      pane: 'agent',
      names:
        'security level|when (?:it|the agent) asks|ask before (?:every|each) (?:action|step)|ask(?:ing)? me (?:\\w+ ){0,3}before (?:you|\\w+ing)',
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
      explained: true,
    }),
    {
      loosens: (after, before) => MOST_FIRST.indexOf(after) > MOST_FIRST.indexOf(before),
      allows: (after) =>
        after === 'money'
          ? 'let Dorvane ask you only before payments and deletes'
          : 'let Dorvane ask you only before it sends, pays or deletes',
    },
  ),
];
