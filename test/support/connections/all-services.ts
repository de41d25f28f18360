// Every service that is connected by credentials of the user's own, set up behind the local API. After `useLocalApi`.
import { beforeEach, onTestFinished } from 'vitest';
import { keepGithubConnection } from '../../../src/main/abilities/connections/github/stored-connection.ts';
import { serviceTools } from '../../../src/main/abilities/services/tools.ts';
import type { ToolResult } from '../../../src/main/agent/tools/tool.ts';
import { dataPath } from '../../../src/main/core/store/data-folder.ts';
import type { UnknownRecord } from '../../../src/shared/basics/records.ts';
import { toolContext } from '../agent/tools.ts';
import { setServerVariables } from '../local-api/data-folder.ts';
import { CREDENTIALS } from './credentials.ts';
import { requestName } from './play-services.ts';
import type { RecordedRequest } from './service-recorder.ts';

/** How each host is let in: a header, and what it begins with. */
const KEYS: Readonly<Record<string, readonly [header: string, value: string]>> = {
  'acme.atlassian.net': ['authorization', `Basic ${btoa('nora@home.test:jira-key')}`],
  'acme.myshopify.com': ['x-shopify-access-token', 'shopify-key'],
  'api.airtable.com': ['authorization', 'Bearer airtable-key'],
  'api.clickup.com': ['authorization', 'clickup-key'],
  'api.dropboxapi.com': ['authorization', 'Bearer short-lived'],
  'api.figma.com': ['x-figma-token', 'figma-key'],
  'api.github.com': ['authorization', 'Bearer github-token'],
  'api.hubapi.com': ['authorization', 'Bearer hubspot-key'],
  'api.linear.app': ['authorization', 'linear-key'],
  'api.linkedin.com': ['authorization', 'Bearer linkedin-key'],
  'api.notion.com': ['authorization', 'Bearer notion-key'],
  'api.stripe.com': ['authorization', 'Bearer stripe-key'],
  'api.todoist.com': ['authorization', 'Bearer todoist-key'],
  'api.trello.com': ['authorization', 'OAuth oauth_consumer_key="trello-app", oauth_token="trello-key"'],
  'api.x.com': ['authorization', 'OAuth oauth_consumer_key="x-app", '],
  'api.zoom.us': ['authorization', 'Bearer short-lived'],
  'app.asana.com': ['authorization', 'Bearer asana-key'],
  'content.dropboxapi.com': ['authorization', 'Bearer short-lived'],
  'discord.com': ['authorization', 'Bot discord-key'],
  'slack.com': ['authorization', 'Bearer slack-key'],
};

/** The requests that do not carry the credential of their host. */
export function withoutTheirKey(requests: readonly RecordedRequest[]): string[] {
  return requests
    .filter(({ url }) => !url.endsWith('/token'))
    .filter(({ url, headers }) => {
      const host = url.split('/')[1] ?? '';
      // Google's tokens are those that its stand-in gave.
      const [header, value] = KEYS[host] ?? [
        'authorization',
        host.endsWith('googleapis.com') ? 'Bearer ey' : '?',
      ];
      return !String(headers[header]).startsWith(value);
    })
    .map(requestName);
}

export function useServices(): void {
  beforeEach(() => {
    setServerVariables(dataPath(), CREDENTIALS);
    keepGithubConnection({ token: 'github-token', scopes: [], login: 'nora', connectedAt: '' });
    onTestFinished(() => keepGithubConnection(null));
  });
}

export function callTool(name: string, args: UnknownRecord): Promise<ToolResult> {
  const tool = serviceTools.find((item) => item.name === name);
  if (!tool) throw new Error(`There is no ${name}.`);
  return tool.run(args, toolContext());
}
