// Tool servers that can be added with one press, and the services that an address is recognised by.
export type ConnectorAuth = 'oauth' | 'bearer' | 'none';

export interface DirectoryEntry {
  id: string;
  name: string;
  /** Its MCP endpoint. */
  url: string;
  site: string;
  /** The brand mark to draw when there is no logo. */
  mark?: string;
  description: string;
  auth: ConnectorAuth;
}

export const MCP_DIRECTORY: readonly DirectoryEntry[] = [
  {
    id: 'notion',
    name: 'Notion',
    url: 'https://mcp.notion.com/mcp',
    site: 'https://www.notion.com',
    mark: 'notion',
    description: 'Search, read and write pages and databases in your Notion workspace.',
    auth: 'oauth',
  },
  {
    id: 'linear',
    name: 'Linear',
    url: 'https://mcp.linear.app/mcp',
    site: 'https://linear.app',
    mark: 'linear',
    description: 'Find, create and update issues, projects and comments in Linear.',
    auth: 'oauth',
  },
  {
    id: 'github',
    name: 'GitHub',
    url: 'https://api.githubcopilot.com/mcp/',
    site: 'https://github.com',
    mark: 'github',
    description: 'Repositories, issues, pull requests and code search on GitHub.',
    auth: 'bearer',
  },
  {
    id: 'stripe',
    name: 'Stripe',
    url: 'https://mcp.stripe.com/',
    site: 'https://stripe.com',
    mark: 'stripe',
    description: 'Customers, payments, invoices and payment links in your Stripe account.',
    auth: 'oauth',
  },
  {
    id: 'figma',
    name: 'Figma',
    url: 'https://mcp.figma.com/mcp',
    site: 'https://www.figma.com',
    mark: 'figma',
    description: 'Read designs, components and variables from Figma files.',
    auth: 'oauth',
  },
  {
    id: 'sentry',
    name: 'Sentry',
    url: 'https://mcp.sentry.dev/mcp',
    site: 'https://sentry.io',
    description: 'Errors, issues and releases from your Sentry projects.',
    auth: 'oauth',
  },
  {
    id: 'supabase',
    name: 'Supabase',
    url: 'https://mcp.supabase.com/mcp',
    site: 'https://supabase.com',
    description: 'Your Supabase projects: tables, queries, logs and functions.',
    auth: 'oauth',
  },
  {
    id: 'vercel',
    name: 'Vercel',
    url: 'https://mcp.vercel.com/',
    site: 'https://vercel.com',
    description: 'Deployments, projects and logs on Vercel.',
    auth: 'oauth',
  },
  {
    id: 'huggingface',
    name: 'Hugging Face',
    url: 'https://huggingface.co/mcp',
    site: 'https://huggingface.co',
    description: 'Search Hugging Face datasets and Spaces, and run Spaces as tools.',
    auth: 'oauth',
  },
  {
    id: 'intercom',
    name: 'Intercom',
    url: 'https://mcp.intercom.com/mcp',
    site: 'https://www.intercom.com',
    description: 'Conversations, contacts and help-center articles in Intercom.',
    auth: 'oauth',
  },
  {
    id: 'deepwiki',
    name: 'DeepWiki',
    url: 'https://mcp.deepwiki.com/mcp',
    site: 'https://deepwiki.com',
    description: "Ask questions about any public GitHub repository's code and docs.",
    auth: 'none',
  },
  {
    id: 'context7',
    name: 'Context7',
    url: 'https://mcp.context7.com/mcp',
    site: 'https://context7.com',
    description: 'Up-to-date documentation and code examples for libraries.',
    auth: 'none',
  },
  {
    id: 'cloudflare-docs',
    name: 'Cloudflare Docs',
    url: 'https://docs.mcp.cloudflare.com/mcp',
    site: 'https://developers.cloudflare.com',
    description: "Search Cloudflare's developer documentation.",
    auth: 'none',
  },
];

interface KnownHost {
  name: string;
  site: string;
  mark?: string;
}

/** By the domain that a service's endpoint lies under. */
export const KNOWN_HOSTS: ReadonlyMap<string, KnownHost> = new Map<string, KnownHost>([
  ['higgsfield.ai', { name: 'Higgsfield', site: 'https://higgsfield.ai' }],
  ['notion.com', { name: 'Notion', site: 'https://www.notion.com', mark: 'notion' }],
  ['linear.app', { name: 'Linear', site: 'https://linear.app', mark: 'linear' }],
  ['githubcopilot.com', { name: 'GitHub', site: 'https://github.com', mark: 'github' }],
  ['github.com', { name: 'GitHub', site: 'https://github.com', mark: 'github' }],
  ['stripe.com', { name: 'Stripe', site: 'https://stripe.com', mark: 'stripe' }],
  ['figma.com', { name: 'Figma', site: 'https://www.figma.com', mark: 'figma' }],
  ['atlassian.com', { name: 'Atlassian', site: 'https://www.atlassian.com', mark: 'jira' }],
  ['asana.com', { name: 'Asana', site: 'https://asana.com', mark: 'asana' }],
  ['slack.com', { name: 'Slack', site: 'https://slack.com', mark: 'slack' }],
  ['hubspot.com', { name: 'HubSpot', site: 'https://www.hubspot.com', mark: 'hubspot' }],
  ['airtable.com', { name: 'Airtable', site: 'https://www.airtable.com', mark: 'airtable' }],
  ['clickup.com', { name: 'ClickUp', site: 'https://clickup.com', mark: 'clickup' }],
  ['todoist.net', { name: 'Todoist', site: 'https://www.todoist.com', mark: 'todoist' }],
  ['dropbox.com', { name: 'Dropbox', site: 'https://www.dropbox.com', mark: 'dropbox' }],
  ['shopify.com', { name: 'Shopify', site: 'https://www.shopify.com', mark: 'shopify' }],
  ['zapier.com', { name: 'Zapier', site: 'https://zapier.com' }],
  ['sentry.dev', { name: 'Sentry', site: 'https://sentry.io' }],
  ['supabase.com', { name: 'Supabase', site: 'https://supabase.com' }],
  ['vercel.com', { name: 'Vercel', site: 'https://vercel.com' }],
  ['huggingface.co', { name: 'Hugging Face', site: 'https://huggingface.co' }],
  ['cloudflare.com', { name: 'Cloudflare', site: 'https://www.cloudflare.com' }],
  ['canva.com', { name: 'Canva', site: 'https://www.canva.com' }],
  ['paypal.com', { name: 'PayPal', site: 'https://www.paypal.com' }],
]);
