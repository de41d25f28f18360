// Connected accounts, for filling `servicesLink`.
import type { ServiceEntry, ServicesLink } from '../../../src/main/agent/loop/links.ts';

const CATALOGUE: ServiceEntry[] = [
  { id: 'gmail', label: 'Gmail', tools: ['gmail.messages'], browser: 'mail.test', live: true },
  {
    id: 'calendar',
    label: 'Google Calendar',
    tools: ['calendar.list'],
    browser: 'calendar.test',
    live: true,
  },
  { id: 'slack', label: 'Slack', tools: ['slack.messages'], browser: 'slack.test', live: true },
  { id: 'trello', label: 'Trello', tools: ['trello.cards'], browser: 'trello.test', live: false },
];

export function servicesWith(...connected: string[]): ServicesLink {
  return {
    catalogue: () => CATALOGUE,
    isConnected: (id) => connected.includes(id),
    freshIntegrationStatus: async () => {},
    googleAccountsLine: () => '',
    isGoogleDataTool: (tool) => tool.startsWith('gmail.'),
  };
}
