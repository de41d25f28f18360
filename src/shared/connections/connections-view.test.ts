// What pages make of the integrations view: cards, and their summary.
import { expect, test } from 'vitest';
import { connectedSummary, groupCards, integrationCards } from './cards.ts';
import { SERVICES, type ServiceId } from './catalogue.ts';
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
