// Jira, on the user's own site.
import { outsideUrl } from '../../../src/main/core/net/addresses.ts';
import { Refused } from '../../http/route.ts';
import type { Connector, ConnectorCall } from '../connector.ts';

const SITE = 'DORVANE_JIRA_SITE';
const EMAIL = 'DORVANE_JIRA_EMAIL';
const KEY = 'DORVANE_JIRA_KEY';

/** The site's host, also when its whole address was set. */
function siteOf(read: ConnectorCall['read']): string {
  const host = read(SITE)
    .trim()
    .replace(/^https:\/\//i, '')
    .replace(/\/.*$/, '');
  return /^[a-z\d-]+(?:\.[a-z\d-]+)+$/i.test(host) ? host.toLowerCase() : '';
}

export const jiraConnector: Connector = {
  variables: [SITE, EMAIL, KEY],
  base({ read }) {
    const site = siteOf(read);
    if (!site) throw new Refused(409, `${SITE} must be a host such as "acme.atlassian.net".`);
    return outsideUrl(`https://${site}/rest/api/3`);
  },
  headers: ({ read }) => ({
    authorization: `Basic ${Buffer.from(`${read(EMAIL)}:${read(KEY)}`).toString('base64')}`,
  }),
  status: ({ read }) => ({ connected: siteOf(read) !== '', account: siteOf(read) || null }),
};
