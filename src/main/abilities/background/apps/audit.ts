// Nothing calls it yet: checks an app integration that was declared in code, which no manifest's rules have seen.
import type { AppIntegration, IntegrationOperation } from './integration.ts';

function operationProblems(operation: IntegrationOperation, isRepeated: boolean): string[] {
  const { risk, fallback, proves, args } = operation;
  const { must, expected } = proves;
  return [
    ...(isRepeated ? ['declared twice'] : []),
    ...(risk === 'irreversible' && fallback({}).length > 0
      ? ['irreversible, so it must not have a blind keyboard route']
      : []),
    ...((must === 'equals' || must === 'contains') && !expected
      ? [`proves "${must}" with nothing to compare against`]
      : []),
    ...args
      .filter(({ describe }) => !describe.trim())
      .map(({ name }) => `argument "${name}" has no description`),
  ];
}

/**
 * A test holds the built-in integrations to it.
 * @public Nothing calls it yet
 */
export function auditIntegration({
  id,
  version,
  processes,
  hosts = [],
  operations,
}: AppIntegration): string[] {
  return [
    ...(/^\d+\.\d+/.test(version) ? [] : [`${id}: version "${version}" is not major.minor`]),
    ...(processes.length + hosts.length > 0 ? [] : [`${id}: matches no process and no host`]),
    ...operations.flatMap((operation, at) => {
      const isRepeated = operations.findIndex(({ name }) => name === operation.name) < at;
      return operationProblems(operation, isRepeated).map((problem) => `${id}.${operation.name}: ${problem}`);
    }),
  ];
}
