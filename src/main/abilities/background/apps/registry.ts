// The integrations that are known, and which one serves the app in question.
import { bareProcess } from '../../desktop/apps/names.ts';
import type { AppIntegration, IntegrationOperation } from './integration.ts';

const known = new Map<string, AppIntegration>();

/** A later one with the same id takes the earlier one's place. */
export function registerIntegration(integration: AppIntegration): void {
  known.set(integration.id, integration);
}

export const integrations = (): AppIntegration[] => [...known.values()];
export const integrationById = (id: string): AppIntegration | undefined => known.get(id);

export function integrationFor(app = ''): AppIntegration | undefined {
  const name = bareProcess(app);
  return integrations().find(({ processes }) => processes.includes(name));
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
