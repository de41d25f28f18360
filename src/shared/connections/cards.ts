// The Integrations page's cards, and the sentence that sums up what is connected.
import type { IntegrationRow, IntegrationsView } from './view.ts';

/** In English: the page looks them up. */
export const CARD_TEXTS = {
  notSetUp: "Not set up on Dorvane's server yet.",
  google: 'Calendar, Gmail, Meet, Docs, Sheets and Drive, on one Google consent.',
  github: 'Repositories, issues and pull requests, with your own GitHub account.',
  noneConnected: 'Nothing is connected.',
  oneConnected: '{label} is connected.',
  severalConnected: '{n} connected: {labels} and {last}.',
};

type CardState = 'connected' | 'available' | 'unavailable';

export interface IntegrationCard {
  id: string;
  label: string;
  state: CardState;
  account: string | null;
  detail: string;
  how: string;
  /** Variables that the local API lacks to offer it. */
  toSet?: readonly string[];
}

function cardState({ connected, available }: { connected: boolean; available: boolean }): CardState {
  if (connected) return 'connected';
  return available ? 'available' : 'unavailable';
}

function serviceCard(row: IntegrationRow): IntegrationCard {
  const { id, label, account, how, toSet } = row;
  const state = cardState(row);
  return {
    id,
    label,
    state,
    account,
    detail: state === 'unavailable' ? CARD_TEXTS.notSetUp : row.detail,
    how,
    toSet,
  };
}

function connectedProducts({ google }: IntegrationsView): IntegrationRow[] {
  return google.products.filter(({ connected }) => connected);
}

/** GitHub has no place on the page until this copy can connect it, or be set up to. */
function githubCard({ github, local }: IntegrationsView): IntegrationCard[] {
  if (!github.available && !github.connected && !local) return [];
  return [
    {
      id: 'github',
      label: 'GitHub',
      state: cardState(github),
      account: github.login,
      detail: CARD_TEXTS.github,
      how: 'github',
      toSet: github.available ? undefined : ['DORVANE_GITHUB_CLIENT_ID'],
    },
  ];
}

/** Google first, then one card for each service. */
export function integrationCards(view: IntegrationsView): IntegrationCard[] {
  const { available, account, products } = view.google;
  const state = cardState({ available, connected: connectedProducts(view).length > 0 });
  const google = {
    id: 'google',
    label: 'Google',
    state,
    account,
    detail: state === 'unavailable' ? CARD_TEXTS.notSetUp : CARD_TEXTS.google,
    how: 'google',
    toSet: products[0]?.toSet,
  };
  // The local API has no way to connect those for which it names nothing to set.
  const services = view.services.filter((row) => !view.local || row.available || row.toSet);
  return [google, ...services.map(serviceCard), ...githubCard(view)];
}

export function groupCards(cards: readonly IntegrationCard[]): Record<CardState, IntegrationCard[]> {
  const inState = (state: CardState) => cards.filter((card) => card.state === state);
  return {
    connected: inState('connected'),
    available: inState('available'),
    unavailable: inState('unavailable'),
  };
}

/**
 * A text with its values apart, so that it can be translated. `others` are the names of what is connected besides the
 * accounts and services: the browser and the tool servers.
 */
export function connectedSummary(
  view: IntegrationsView,
  others: readonly string[],
): { text: string; values: Record<string, string | number> } {
  const connected = [...connectedProducts(view), ...view.services.filter((row) => row.connected)];
  const github = view.github.connected ? ['GitHub'] : [];
  const labels = [...connected.map(({ label }) => label), ...github, ...others];
  const last = labels.pop();
  if (last === undefined) return { text: CARD_TEXTS.noneConnected, values: {} };
  if (labels.length === 0) return { text: CARD_TEXTS.oneConnected, values: { label: last } };
  return {
    text: CARD_TEXTS.severalConnected,
    values: { n: labels.length + 1, labels: labels.join(', '), last },
  };
}
