// The services that this server can call, one row each. Every row is driven by the same relay.
import { outsideAddress } from '../../src/main/core/net/addresses.ts';
import { bearer, type Connector, tokenConnector } from './connector.ts';
import { googleConnector } from './google/connector.ts';
import { discordConnector, linkedinConnector } from './services/as-member.ts';
import { linearConnector, shopifyConnector } from './services/graphql.ts';
import { jiraConnector } from './services/jira.ts';
import { dropboxConnector, zoomConnector } from './services/short-lived.ts';
import { xConnector } from './services/x.ts';
import { telegramConnector } from './telegram/connector.ts';

const trelloConnector: Connector = {
  variables: ['DORVANE_TRELLO_API_KEY', 'DORVANE_TRELLO_KEY'],
  base: () => outsideAddress('trelloApi'),
  headers({ read }) {
    const [key, token] = [read('DORVANE_TRELLO_API_KEY'), read('DORVANE_TRELLO_KEY')];
    return { authorization: `OAuth oauth_consumer_key="${key}", oauth_token="${token}"` };
  },
};

const ROWS: Readonly<Record<string, Connector>> = {
  google: googleConnector,
  slack: tokenConnector('slack', 'slackApi'),
  notion: tokenConnector('notion', 'notionApi', (token) => ({
    ...bearer(token),
    'notion-version': '2022-06-28',
  })),
  airtable: tokenConnector('airtable', 'airtableApi'),
  asana: tokenConnector('asana', 'asanaApi'),
  clickup: tokenConnector('clickup', 'clickupApi', (token) => ({ authorization: token })),
  discord: discordConnector,
  dropbox: dropboxConnector,
  figma: tokenConnector('figma', 'figmaApi', (token) => ({ 'x-figma-token': token })),
  hubspot: tokenConnector('hubspot', 'hubspotApi'),
  jira: jiraConnector,
  linear: linearConnector,
  linkedin: linkedinConnector,
  shopify: shopifyConnector,
  stripe: { ...tokenConnector('stripe', 'stripeApi'), relays: 'reads' },
  telegram: telegramConnector,
  todoist: tokenConnector('todoist', 'todoistApi'),
  trello: trelloConnector,
  x: xConnector,
  zoom: zoomConnector,
};

export const CONNECTORS: ReadonlyMap<string, Connector> = new Map(Object.entries(ROWS));
