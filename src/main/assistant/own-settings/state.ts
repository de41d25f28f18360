// Dorvane's own state, as the agent is told of it.
import { platform } from '../../../platform/current.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { servicesLink } from '../../agent/loop/links.ts';
import { getSettings } from '../../core/store/settings.ts';
import { describeSettings, SETTINGS, settingsNamedIn } from './catalogue/catalogue.ts';
import { lastChange } from './changes/undo-stack.ts';
import { dorvaneIntent } from './intents/dorvane-intent.ts';

const LEGEND = '(id = value [accepts] — label):';

function connectionsLine(): string {
  const services = servicesLink.current;
  const live = services?.catalogue().filter((service) => service.live) ?? [];
  const { connected = [], missing = [] } = Object.groupBy(live, ({ id }) =>
    services?.isConnected(id) ? 'connected' : 'missing',
  );
  const names = connected.map(({ label }) => label);
  if (services?.isConnected('github')) names.push('GitHub');
  return [
    `Connected: ${names.join(', ') || 'nothing yet'}.`,
    missing.length > 0 && `Not connected: ${missing.map(({ label }) => label).join(', ')}.`,
    "Connecting is done in the user's browser — open Integrations (dorvane.open) and tell them what to press.",
  ]
    .filter(Boolean)
    .join(' ');
}

export function statusText(): string {
  const last = lastChange();
  return [
    `Dorvane ${platform().app.version}.`,
    connectionsLine(),
    last && `Last change the agent made: ${last.summary}`,
    'Settings:',
    describeSettings(getSettings()),
  ]
    .filter(Boolean)
    .join('\n');
}

function settingsFor(task: string): string {
  const named = settingsNamedIn(task);
  if (named.length === 0 || named.length === SETTINGS.length)
    return `Dorvane settings ${LEGEND}\n${describeSettings(getSettings())}`;
  return [
    `Dorvane settings this names ${LEGEND}`,
    describeSettings(getSettings(), named),
    `All setting ids: ${SETTINGS.map(({ id }) => id).join(', ')}`,
  ].join('\n');
}

/** What a request about Dorvane needs to know before its first step. Empty for any other. */
export function stateForTask(task: string): string {
  const intent = dorvaneIntent(task);
  if (!intent) return '';
  const last = lastChange();
  const minutes = last && Math.max(1, Math.round((Date.now() - last.at) / MINUTE_MS));
  const isOfSettings = intent.kind === 'settings' || intent.kind === 'undo';
  const isOfConnections = intent.kind === 'open' || /\bconnect|integration/i.test(task);
  return [
    last &&
      `Last Dorvane change, ${minutes} min ago: ${last.summary} ("undo" reverts it: dorvane.settings {"action":"undo"}).`,
    isOfSettings && settingsFor(task),
    isOfConnections && connectionsLine(),
  ]
    .filter(Boolean)
    .join('\n');
}
