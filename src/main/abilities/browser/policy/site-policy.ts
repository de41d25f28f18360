// For a page's address: may the agent act there at all, with the real pointer, and does it say who it is?
import { siteOrigin } from '../../../core/net/addresses.ts';

export interface SitePolicy {
  /** In a row, the domain that it covers, with every subdomain. In an answer, the page's own domain. */
  domain: string;
  /** "declared-agent" is real input on a site that accepts an agent which names itself. */
  mode: 'native' | 'declared-agent' | 'extension' | 'refuse';
  nativeInput: boolean;
  declareAsAgent: boolean;
  agentHeaders?: Record<string, string>;
  respectRobots: boolean;
  /** For a site that is refused, the reason. */
  notes: string;
}

export type AutomationVerdict =
  | { allowed: true; policy: SitePolicy }
  | { allowed: false; reason: string; policy: SitePolicy };

function native(domain: string, notes: string): SitePolicy {
  return { domain, mode: 'native', nativeInput: true, declareAsAgent: false, respectRobots: true, notes };
}

function declared(domain: string, notes: string, moreHeaders: Record<string, string> = {}): SitePolicy {
  return {
    ...native(domain, notes),
    mode: 'declared-agent',
    declareAsAgent: true,
    // The site's address is not known until the program has started.
    get agentHeaders() {
      return { 'X-Dorvane-Agent': `Dorvane/1.0 (+${siteOrigin()}/agent)`, ...moreHeaders };
    },
  };
}

function bank(domain: string): SitePolicy {
  return {
    ...native(domain, 'Banking - security policy: refuse automation'),
    mode: 'refuse',
    nativeInput: false,
  };
}

const DEFAULT_POLICY = native('*', 'Default: native input, no declaration');

const BUILTIN_POLICIES: readonly SitePolicy[] = [
  declared('google.com', 'Google supports agent identification via headers', {
    'Sec-CH-UA-Platform-Version': '1.0',
  }),
  declared('youtube.com', 'YouTube (Google) supports agent identification'),
  declared('gmail.com', 'Gmail (Google) supports agent identification'),
  native('cloudflare.com', 'Turnstile uses device attestation; native browser passes'),
  native('cloudflareaccess.com', 'Cloudflare Access - native browser with real cookies'),
  bank('chase.com'),
  bank('bankofamerica.com'),
  bank('wellsfargo.com'),
  native('github.com', 'GitHub - prefer API; native web as fallback'),
  native('twitter.com', 'X/Twitter - aggressive bot detection; native only'),
  native('x.com', 'X/Twitter - aggressive bot detection; native only'),
  native('linkedin.com', 'LinkedIn - aggressive bot detection; native only'),
  native('facebook.com', 'Facebook - aggressive bot detection; native only'),
  native('instagram.com', 'Instagram - aggressive bot detection; native only'),
  declared('anthropic.com', 'Anthropic - supports agent identification'),
  declared('openai.com', 'OpenAI - supports agent identification'),
  declared('chat.openai.com', 'ChatGPT - supports agent identification'),
];

let userPolicies: readonly SitePolicy[] = [];
const cache = new Map<string, SitePolicy>();

export function extractDomain(address: string): string {
  const url = URL.parse(/^https?:/i.test(address) ? address : `https://${address}`);
  // With a final dot, a name still leads to the same site.
  return (url?.hostname ?? address).toLowerCase().replace(/^www\.|\.$/g, '');
}

/** @public Nothing calls it yet */
export function setUserPolicies(policies: readonly SitePolicy[]): void {
  userPolicies = policies;
  cache.clear();
}

/** A user's policy takes the place of the built-in one for the same domain. */
export function getAllPolicies(): SitePolicy[] {
  return [
    ...new Map([...BUILTIN_POLICIES, ...userPolicies].map((policy) => [policy.domain, policy])).values(),
  ];
}

/** The row for the longest ending of the domain that has one. A single label never has. */
function rowFor(domain: string): SitePolicy | undefined {
  const rows = getAllPolicies();
  const labels = domain.split('.');
  return labels
    .slice(0, -1)
    .map((_, start) => labels.slice(start).join('.'))
    .map((ending) => rows.find((row) => row.domain === ending))
    .find(Boolean);
}

export function getSitePolicy(address: string): SitePolicy {
  const domain = extractDomain(address);
  const policy = cache.get(domain) ?? { ...(rowFor(domain) ?? DEFAULT_POLICY), domain };
  cache.set(domain, policy);
  return policy;
}

export function checkAutomationAllowed(address: string): AutomationVerdict {
  const policy = getSitePolicy(address);
  if (policy.mode !== 'refuse') return { allowed: true, policy };
  return { allowed: false, reason: policy.notes || 'Automation refused by site policy', policy };
}

/** @public Nothing calls it yet */
export function getAgentHeaders(address: string): Record<string, string> {
  const { declareAsAgent, agentHeaders = {} } = getSitePolicy(address);
  return declareAsAgent ? agentHeaders : {};
}

export function shouldUseNativeInput(address: string): boolean {
  const { nativeInput, mode } = getSitePolicy(address);
  return nativeInput && mode !== 'refuse';
}

export function shouldUseExtension(address: string): boolean {
  const { nativeInput, mode } = getSitePolicy(address);
  return mode === 'extension' || !nativeInput;
}
