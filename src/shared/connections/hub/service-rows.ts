// Nothing calls it yet: the hub's rows for Google and the connected services.
import { CARD_TEXTS } from '../cards.ts';
import type { IntegrationRow, IntegrationsView } from '../view.ts';
import { type HubAction, type HubRow, type HubStatus, openUrl, sectionFor } from './hub-row.ts';

const GOOGLE_DIALOG: HubAction = { kind: 'modal', modal: { kind: 'google' } };
const READ_STATUS: HubAction = { kind: 'status' };

function statusOf({ connected, reconnect }: IntegrationRow, isAvailable: boolean): HubStatus {
  if (connected) return 'working';
  if (reconnect) return 'attention';
  return isAvailable ? 'off' : 'unavailable';
}

function accountRow({ google }: IntegrationsView): HubRow {
  const isConnected = google.products.some(({ connected }) => connected);
  const status = isConnected ? 'working' : google.available ? 'off' : 'unavailable';
  const details = {
    unavailable: CARD_TEXTS.notSetUp,
    working:
      google.accounts.length > 1
        ? `${google.accounts.length} accounts. Add, switch or test them here.`
        : 'Add another account, switch, or test the connection.',
    off: 'Choose which Google products the agent may use, on one Google consent.',
  };
  return {
    id: 'google',
    section: 'google',
    label: 'Google account',
    logo: { kind: 'service', id: 'google' },
    status,
    account: google.account,
    detail: details[status],
    install: status === 'off' ? GOOGLE_DIALOG : null,
    open: isConnected ? GOOGLE_DIALOG : null,
    refresh: isConnected ? READ_STATUS : null,
    manage: status === 'unavailable' ? null : { kind: 'google' },
  };
}

function productRow(row: IntegrationRow, isAvailable: boolean): HubRow {
  const { id, label, account, connected, reconnect } = row;
  const status = statusOf(row, isAvailable);
  return {
    id,
    section: 'google',
    label,
    logo: { kind: 'service', id },
    status,
    account,
    detail: status === 'unavailable' ? CARD_TEXTS.notSetUp : row.detail,
    install: !connected && isAvailable ? { kind: 'google', product: id } : null,
    open: connected ? openUrl(id) : null,
    refresh: connected || reconnect ? READ_STATUS : null,
    manage: connected ? { kind: 'google' } : null,
  };
}

/** The account first, then its products. */
export function googleRows(view: IntegrationsView): HubRow[] {
  const { available, products } = view.google;
  return [accountRow(view), ...products.map((row) => productRow(row, available))];
}

function installService({ id, how }: IntegrationRow): HubAction {
  if (how === 'telegram') return { kind: 'modal', modal: { kind: 'telegram' } };
  if (how === 'shop' || how === 'key') return { kind: 'modal', modal: { kind: 'service', id } };
  return { kind: 'service', id };
}

export function serviceRow(row: IntegrationRow): HubRow {
  const { id, label, account, connected, available } = row;
  const status = statusOf(row, available);
  return {
    id,
    section: sectionFor(id),
    label,
    logo: { kind: 'service', id },
    status,
    account,
    detail: status === 'unavailable' ? CARD_TEXTS.notSetUp : row.detail,
    install: !connected && available ? installService(row) : null,
    open: connected ? (openUrl(id) ?? { kind: 'modal', modal: { kind: 'service', id } }) : null,
    refresh: connected ? READ_STATUS : null,
    manage: connected ? { kind: 'service', id } : null,
  };
}
