// Nothing calls it yet: the hub's rows for tool servers, browsers, Claude and the phone.
import { type BrowserId, browserLabel } from '../../browser/browsers.ts';
import type { HelperStatus } from '../../browser/helper-status.ts';
import { fillPlaceholders } from '../../language/said.ts';
import { type DirectoryEntry, MCP_DIRECTORY } from '../../mcp/directory.ts';
import { guessIdentity, sameServer } from '../../mcp/identity.ts';
import type { ConnectorView } from '../../mcp/view.ts';
import { counted } from '../../text/strings.ts';
import { type HubAction, type HubRow, type HubStatus, openUrl, sectionFor } from './hub-row.ts';

const NO_BUTTONS = { account: null, install: null, open: null, refresh: null, manage: null };

const STATUS_OF_STATE: Partial<Record<ConnectorView['state'], HubStatus>> = {
  connected: 'working',
  needs_sign_in: 'attention',
  error: 'attention',
};

function offersOf({ explored }: ConnectorView): string {
  if (!explored) return '';
  const { tools, resources, prompts } = explored;
  return [
    counted(tools, 'call'),
    resources > 0 && counted(resources, 'resource'),
    prompts > 0 && counted(prompts, 'prompt'),
  ]
    .filter(Boolean)
    .join(', ');
}

function connectorDetail(connector: ConnectorView, entry: DirectoryEntry | undefined): string {
  const { state, error, description } = connector;
  if (state === 'needs_sign_in') return 'Needs you to sign in again.';
  if (state === 'error') return error ? fillPlaceholders(error) : 'Not working right now.';
  if (state === 'off') return 'Turned off.';
  const offers = offersOf(connector);
  const parts = [description || entry?.description, offers && `Offers ${offers}.`].filter(Boolean);
  return parts.join(' ') || 'Connected.';
}

function openConnector({ id, url }: ConnectorView, entry: DirectoryEntry | undefined): HubAction {
  const site = url ? guessIdentity(url).site : null;
  const webApp = entry ? openUrl(entry.id) : null;
  if (webApp) return webApp;
  return site?.startsWith('https://')
    ? { kind: 'url', url: site }
    : { kind: 'modal', modal: { kind: 'connector', id } };
}

export function connectorRow(connector: ConnectorView): HubRow {
  const { id, name, url, state, auth, logo, mark } = connector;
  const entry = url ? MCP_DIRECTORY.find((listed) => sameServer(listed.url, url)) : undefined;
  const needsSignIn = state === 'needs_sign_in';
  const needsUser = needsSignIn || state === 'off' || state === 'error';
  const dialog: HubAction = { kind: 'modal', modal: { kind: 'connector', id } };
  return {
    id: `mcp:${id}`,
    section: sectionFor(entry?.id),
    label: name,
    logo: { kind: 'connector', id, logo, mark: mark ?? entry?.mark ?? null, name },
    status: STATUS_OF_STATE[state] ?? 'off',
    account: null,
    detail: connectorDetail(connector, entry),
    install: needsSignIn && auth === 'oauth' ? { kind: 'sign-in', id } : needsUser ? dialog : null,
    open: state === 'connected' ? openConnector(connector, entry) : null,
    refresh: state === 'off' ? null : { kind: 'connector', id },
    manage: { kind: 'connector', id },
  };
}

export function directoryRow({ id, name, mark, description, auth }: DirectoryEntry): HubRow {
  return {
    ...NO_BUTTONS,
    id: `dir:${id}`,
    section: sectionFor(id),
    label: name,
    logo: { kind: 'connector', id: `dir:${id}`, logo: null, mark: mark ?? null, name },
    status: 'off',
    detail: description,
    install:
      auth === 'bearer' ? { kind: 'modal', modal: { kind: 'directory-key', id } } : { kind: 'directory', id },
  };
}

export type HubBrowsers = Pick<HelperStatus, 'connected' | 'browser' | 'installed' | 'needsReload'>;

function browserDetail(label: string, isActive: boolean, { connected, needsReload }: HubBrowsers): string {
  if (isActive)
    return needsReload
      ? `The helper in ${label} needs a reload.`
      : `The agent reads and acts on pages in your own ${label}.`;
  return connected
    ? `The helper is connected in another browser. Install it here to use ${label} instead.`
    : `Lets the agent read and act on pages in the ${label} you are signed into.`;
}

export function browserRows(status: HubBrowsers): HubRow[] {
  const { connected, browser, installed, needsReload } = status;
  const found: readonly BrowserId[] = installed.length > 0 ? installed : ['chrome'];
  const active = connected ? browser : null;
  const browsers = [...new Set([...found, ...(active ? [active] : [])])];
  return browsers.map((id, index) => {
    // A helper that did not say where it runs is taken to be in the first.
    const isActive = id === active || (connected && !browser && index === 0);
    const label = browserLabel(id);
    const dialog: HubAction = { kind: 'modal', modal: { kind: 'browser', id } };
    return {
      id: `browser:${id}`,
      section: 'browsers',
      label,
      logo: { kind: 'browser', id },
      status: !isActive ? 'off' : needsReload ? 'attention' : 'working',
      account: null,
      detail: browserDetail(label, isActive, status),
      install: isActive ? null : dialog,
      open: isActive ? dialog : null,
      refresh: { kind: 'browser' },
      manage: { kind: 'browser', id },
    };
  });
}

/** Whether Claude may use Dorvane, and how many links it has. */
export interface ClaudeState {
  signedIn: boolean;
  enabled: boolean;
  links: number;
}

export function claudeRow({ signedIn, enabled, links }: ClaudeState): HubRow {
  const isWorking = signedIn && enabled && links > 0;
  const dialog: HubAction = { kind: 'modal', modal: { kind: 'claude' } };
  return {
    ...NO_BUTTONS,
    id: 'claude',
    section: 'ai',
    label: 'Claude',
    logo: { kind: 'claude' },
    status: isWorking ? 'working' : 'off',
    detail: isWorking
      ? 'Claude can use Dorvane on this computer.'
      : 'Use Dorvane from Claude and Claude Code.',
    install: isWorking ? null : dialog,
    open: isWorking ? dialog : null,
    manage: { kind: 'claude' },
  };
}

export const ADD_CONNECTOR_ROW: HubRow = {
  ...NO_BUTTONS,
  id: 'add-connector',
  section: 'yours',
  label: 'Add a connector',
  logo: { kind: 'plus' },
  status: 'off',
  detail: 'Any tool server, by its address. Dorvane reads what it offers and learns when to use it.',
  install: { kind: 'modal', modal: { kind: 'add-connector' } },
};

export const PHONE_ROW: HubRow = {
  ...NO_BUTTONS,
  id: 'phone',
  section: 'phone',
  label: 'Dorvane on your phone',
  logo: { kind: 'phone' },
  status: 'soon',
  detail: 'Send the agent work from your phone, in the browser. Coming soon.',
};
