// The integrations that are known, and which one serves the app or the page in question.
import { liesAt, normalizeOrigin } from '../../credentials/origins.ts';
import type { AppIntegration, IntegrationOperation } from './integration.ts';

const known = new Map<string, AppIntegration>();

/** A later one with the same id takes the earlier one's place. */
export function registerIntegration(integration: AppIntegration): void {
  known.set(integration.id, integration);
}

export const integrations = (): AppIntegration[] => [...known.values()];
export const integrationById = (id: string): AppIntegration | undefined => known.get(id);

/** The host of an address in lower case and without "www."; empty when there is none. */
export function hostOf(address: string | null | undefined): string {
  const host = normalizeOrigin(address ?? '');
  return host.includes('.') ? host : '';
}

export function processName(app: string | null | undefined): string {
  return (app ?? '')
    .trim()
    .toLowerCase()
    .replace(/\.exe$/, '');
}

export function servesHost(hosts: readonly string[], host: string): boolean {
  return hosts.some((entry) => liesAt(host, entry));
}

/** The page counts before the program that shows it. */
export function integrationFor({
  url,
  app,
}: {
  url?: string | null;
  app?: string | null;
}): AppIntegration | undefined {
  const host = hostOf(url);
  const name = processName(app);
  return (
    integrations().find(({ hosts = [] }) => servesHost(hosts, host)) ??
    integrations().find(({ processes }) => processes.includes(name))
  );
}

export function operationFor({ operations }: AppIntegration, name: string): IntegrationOperation | undefined {
  return operations.find((operation) => operation.name === name);
}

/** One line for each operation, as the model is told. */
export function capabilityLines({ id, operations }: AppIntegration): string[] {
  return operations.map(({ name, args, risk, summary }) => {
    const names = args.map((arg) => (arg.required ? arg.name : `${arg.name}?`));
    return `${id}.${name}(${names.join(', ')})${risk === 'safe' ? '' : ` [${risk}]`} — ${summary}`;
  });
}
