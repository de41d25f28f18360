// What pages make of the integrations view: cards, their summary, and the hub's sections.
import { expect, test } from 'vitest';
import type { ConnectorView } from '../mcp/view.ts';
import { connectedSummary, groupCards, integrationCards } from './cards.ts';
import { SERVICES, type ServiceId } from './catalogue.ts';
import { integrationSections, type HubInputs, workingCount } from './hub/sections.ts';
import type { IntegrationRow, IntegrationsView } from './view.ts';

function row(id: ServiceId, traits: Partial<IntegrationRow> = {}): IntegrationRow {
  const { label, how, offer } = SERVICES[id];
  return { id, label, how, available: true, connected: false, account: null, detail: offer, ...traits };
}

function viewOf(traits: Partial<IntegrationsView> = {}, ...connected: ServiceId[]): IntegrationsView {
  const isOn = (id: ServiceId) => row(id, { connected: connected.includes(id) });
  return {
    signedIn: true,
    calendar: { available: true, connected: connected.includes('calendar'), account: null },
    github: { available: false, connected: false, login: null, pending: null, error: null },
    google: {
      available: true,
      account: 'nora@home.test',
      products: [isOn('calendar'), isOn('gmail')],
      accounts: [],
      canAdd: false,
    },
    services: [isOn('slack'), isOn('notion'), isOn('obsidian')],
    local: false,
    ...traits,
  };
}

function connector(traits: Partial<ConnectorView> = {}): ConnectorView {
  const nothing = { command: null, error: null, logo: null, mark: null, version: null, explored: null };
  return {
    ...nothing,
    id: 'c1',
    name: 'Mine',
    transport: 'http',
    url: 'https://tools.example.test/mcp',
    auth: 'none',
    enabled: true,
    state: 'connected',
    description: '',
    tools: [],
    resources: [],
    prompts: [],
    signedIn: false,
    sealed: true,
    ...traits,
  };
}

function sectionsOf(inputs: Partial<HubInputs>) {
  const sections = integrationSections({ view: viewOf(), claude: null, browsers: null, ...inputs });
  const rows = sections.flatMap((section) => section.rows);
  return {
    sections,
    ids: (id: string) => sections.find((section) => section.id === id)?.rows.map((found) => found.id),
    find: (id: string) => rows.find((found) => found.id === id),
  };
}

test('the cards are grouped by state, and the summary names what is connected', () => {
  const github = { available: true, connected: true, login: 'nora', pending: null, error: null };
  const view = viewOf({ github }, 'calendar', 'slack');
  const { connected, available, unavailable } = groupCards(integrationCards(view));
  expect([connected, available, unavailable].map((cards) => cards.map(({ id }) => id))).toEqual([
    ['google', 'slack', 'github'],
    ['notion', 'obsidian'],
    [],
  ]);
  expect(connectedSummary(view, ['Chrome']).values).toEqual({
    n: 4,
    labels: 'Google Calendar, Slack, GitHub',
    last: 'Chrome',
  });
  expect(connectedSummary(viewOf(), ['Chrome'])).toEqual({
    text: '{label} is connected.',
    values: { label: 'Chrome' },
  });

  // Telegram cannot be set up with this local API, so it gets no card there.
  const services = [row('slack', { available: false, toSet: ['A'] }), row('telegram', { available: false })];
  expect(integrationCards(viewOf({ local: true, services })).map(({ id }) => id)).toEqual([
    'google',
    'slack',
    'github',
  ]);
  expect(integrationCards(viewOf({ services }))).toHaveLength(3);
});

test('the directory offers what neither a service nor a connector serves already', () => {
  const signedOut = sectionsOf({ view: viewOf({ signedIn: false }) });
  expect(signedOut.ids('google')).toBeUndefined();
  expect(signedOut.ids('work')).toEqual(['dir:notion', 'dir:linear', 'dir:figma']);
  expect(signedOut.find('dir:github')).toBeUndefined();

  const linear = connector({ url: 'https://mcp.linear.app/mcp/', state: 'off' });
  const { ids, find } = sectionsOf({ view: viewOf({}, 'obsidian'), connectors: [linear] });
  expect(ids('work')).toEqual(['obsidian', 'notion', 'mcp:c1', 'dir:figma']);
  expect(find('mcp:c1')).toMatchObject({ detail: 'Turned off.', refresh: null, open: null });
});

test('working rows come first, and adding a connector last', () => {
  const explored = { at: 1, tools: 1, resources: 0, prompts: 2, docs: false };
  const connectors = [
    connector({ id: 'off', state: 'off' }),
    connector({ id: 'sign', state: 'needs_sign_in', auth: 'oauth' }),
    connector({ explored }),
  ];
  const { ids, find, sections } = sectionsOf({ view: viewOf({}, 'gmail'), connectors });
  expect(ids('yours')).toEqual(['mcp:c1', 'mcp:sign', 'mcp:off', 'add-connector']);
  expect(ids('google')).toEqual(['google', 'calendar', 'gmail']);
  expect(find('mcp:c1')).toMatchObject({
    detail: 'Offers 1 call, 2 prompts.',
    open: { kind: 'url', url: 'https://example.test' },
  });
  expect(find('mcp:sign')?.install).toEqual({ kind: 'sign-in', id: 'sign' });
  expect(workingCount(sections)).toBe(2);
});

test('the helper shows in its browser, and can be installed in the others', () => {
  const none = { connected: false, browser: null, installed: [], needsReload: false };
  expect(sectionsOf({ browsers: none }).find('browser:chrome')).toMatchObject({ status: 'off', open: null });
  const elsewhere = { connected: true, browser: 'brave', installed: ['chrome'], needsReload: true } as const;
  const { ids, find } = sectionsOf({ browsers: { ...elsewhere, installed: ['chrome'] } });
  expect(ids('browsers')).toEqual(['browser:brave', 'browser:chrome']);
  expect(find('browser:brave')?.detail).toBe('The helper in Brave needs a reload.');
  expect(find('browser:chrome')?.detail).toContain('connected in another browser');
  expect(sectionsOf({ claude: { signedIn: true, enabled: true, links: 1 } }).find('claude')?.status).toBe(
    'working',
  );
});
