// Nothing calls it yet: everything that the user can connect, as one model for a page. Pure.
import { MCP_DIRECTORY } from '../../mcp/directory.ts';
import { sameServer } from '../../mcp/identity.ts';
import type { ConnectorView } from '../../mcp/view.ts';
import type { IntegrationsView } from '../view.ts';
import { type HubRow, type HubSection, SECTION_ORDER, SECTION_TITLES, STATUS_ORDER } from './hub-row.ts';
import {
  ADD_CONNECTOR_ROW,
  browserRows,
  claudeRow,
  type ClaudeState,
  connectorRow,
  directoryRow,
  type HubBrowsers,
  PHONE_ROW,
} from './other-rows.ts';
import { googleRows, serviceRow } from './service-rows.ts';

/** GitHub has a connection of its own. */
const HIDDEN_DIRECTORY = ['github'];

export interface HubInputs {
  view: IntegrationsView;
  connectors?: readonly ConnectorView[];
  claude: ClaudeState | null;
  browsers: HubBrowsers | null;
}

function directoryRows({ view, connectors = [] }: HubInputs): HubRow[] {
  const services = view.signedIn ? view.services.map(({ id }): string => id) : [];
  const isServed = (address: string) => connectors.some(({ url }) => url && sameServer(url, address));
  return MCP_DIRECTORY.filter(
    ({ id, url }) => !HIDDEN_DIRECTORY.includes(id) && !services.includes(id) && !isServed(url),
  ).map(directoryRow);
}

/** The best first; adding another comes after the others of its status. */
function inOrder(rows: readonly HubRow[]): HubRow[] {
  const rank = (row: HubRow) => 2 * STATUS_ORDER.indexOf(row.status) + Number(row === ADD_CONNECTOR_ROW);
  return rows.toSorted((one, other) => rank(one) - rank(other));
}

/** @public Nothing calls it yet */
export function integrationSections(inputs: HubInputs): HubSection[] {
  const { view, connectors = [], claude, browsers } = inputs;
  const rows = [
    ...(view.signedIn ? [...googleRows(view), ...view.services.map(serviceRow)] : []),
    ...connectors.map(connectorRow),
    ...directoryRows(inputs),
    ...(claude ? [claudeRow(claude)] : []),
    ADD_CONNECTOR_ROW,
    ...(browsers ? browserRows(browsers) : []),
    PHONE_ROW,
  ];
  return SECTION_ORDER.map((id) => {
    const own = rows.filter(({ section }) => section === id);
    return { id, title: SECTION_TITLES[id], rows: id === 'google' ? own : inOrder(own) };
  }).filter((section) => section.rows.length > 0);
}

/**
 * The Google account is not counted: its products are.
 * @public Nothing calls it yet
 */
export function workingCount(sections: readonly HubSection[]): number {
  return sections
    .flatMap(({ rows }) => rows)
    .filter(({ id, status }) => status === 'working' && id !== 'google').length;
}
