// The services that this server can call, one row each. Every row is driven by the same relay.
import { tokenConnector, type Connector } from './connector.ts';
import { googleConnector } from './google/connector.ts';
import { telegramConnector } from './telegram/connector.ts';

export const CONNECTORS: ReadonlyMap<string, Connector> = new Map(
  Object.entries({
    google: googleConnector,
    slack: tokenConnector('slack', 'slackApi'),
    notion: tokenConnector('notion', 'notionApi', { 'notion-version': '2022-06-28' }),
    telegram: telegramConnector,
  }),
);
