// Reads an integration that a person has added as a JSON file. One problem refuses the whole file, and each is told.
import {
  asList,
  asRecord,
  asString,
  asStrings,
  isRecord,
  toText,
  type UnknownRecord,
} from '../../../../../shared/basics/records.ts';
import { bareProcess } from '../../../desktop/apps/names.ts';
import type { AppIntegration, IntegrationOperation } from '../integration.ts';
import { runFixtures } from './fixtures.ts';
import { buildOperation, isRisk, listIn } from './operations.ts';

/** The format's version. */
const SDK_VERSION = { major: 1, minor: 0, text: '1.0' };

const ID = /^[a-z][a-z\d-]{1,31}$/;
const VERSION = /^\d+\.\d+/;
const HOST = /^[a-z\d.-]+\.[a-z]{2,}$/i;

const NAMELESS =
  'permissions must name at least one host or process — an integration that matches everything matches the wrong thing';

export type ManifestLoad = { ok: true; integration: AppIntegration } | { ok: false; problems: string[] };

const bareHost = (host: string): string => host.toLowerCase().replace(/^www\./, '');

function speaksOurVersion(sdk: unknown): boolean {
  const [, major, minor] = /^(\d+)\.(\d+)/.exec(toText(sdk)) ?? [];
  return Number(major) === SDK_VERSION.major && Number(minor) <= SDK_VERSION.minor;
}

function hostProblems(host: string): string[] {
  return [
    ...(HOST.test(host) ? [] : [`"${host}" is not a hostname`]),
    ...(host.startsWith('*') ? [`"${host}" is a wildcard — name the hosts, one at a time`] : []),
  ];
}

function permissionProblems(permissions: unknown): string[] {
  if (!isRecord(permissions))
    return ['permissions are required — an integration has to say what it may touch'];
  const hosts = asList(permissions.hosts);
  return [
    ...(isRisk(permissions.maxRisk)
      ? []
      : ['permissions.maxRisk must be "safe", "reversible" or "irreversible"']),
    ...(hosts.length + asList(permissions.processes).length > 0 ? [] : [NAMELESS]),
    ...hosts.flatMap((host) => hostProblems(toText(host))),
  ];
}

function headProblems(manifest: UnknownRecord): string[] {
  const { sdk, id, title, version, permissions, operations } = manifest;
  const checks: [boolean, string][] = [
    [
      speaksOurVersion(sdk),
      `this is written for SDK ${toText(sdk) || String(sdk)} and the app speaks ${SDK_VERSION.text}`,
    ],
    [ID.test(asString(id)), 'id must be lower-case letters, digits and hyphens, e.g. "chess"'],
    [asString(title).trim() !== '', 'title is required'],
    [VERSION.test(toText(version)), 'version must be major.minor, e.g. "1.0"'],
  ];
  return [
    ...checks.filter(([holds]) => !holds).map(([, problem]) => problem),
    ...permissionProblems(permissions),
    ...(asList(operations).length > 0 ? [] : ['an integration with no operations cannot do anything']),
  ];
}

function buildOperations(manifest: UnknownRecord, problems: string[]): IntegrationOperation[] {
  const { maxRisk } = asRecord(manifest.permissions);
  const taken = new Set<string>();
  return asList(manifest.operations).flatMap((value) => {
    const context = { id: asString(manifest.id), maxRisk: isRisk(maxRisk) ? maxRisk : null, taken };
    const operation = buildOperation(value, context, problems);
    taken.add(asString(asRecord(value).name));
    return operation ? [operation] : [];
  });
}

/** Throws when a list in it is none. */
export function loadManifest(value: unknown): ManifestLoad {
  if (typeof value !== 'object' || value === null)
    return { ok: false, problems: ['the manifest is not an object'] };
  const manifest = asRecord(value);
  const problems = headProblems(manifest);
  const operations = buildOperations(manifest, problems);
  if (problems.length > 0) return { ok: false, problems };

  const { hosts, processes } = asRecord(manifest.permissions);
  const id = asString(manifest.id);
  const integration: AppIntegration = {
    id,
    title: asString(manifest.title),
    version: toText(manifest.version),
    processes: asStrings(processes).map(bareProcess),
    hosts: asStrings(hosts).map(bareHost),
    operations,
  };
  const named = new Set(listIn(manifest, 'fixtures').map((fixture) => asRecord(fixture).operation));
  problems.push(
    ...operations
      .filter(({ name }) => !named.has(name))
      .map(({ name }) => `${id}.${name}: has no fixture — every operation must ship a worked example`),
    ...runFixtures(integration, manifest)
      .filter(({ passed }) => !passed)
      .map(({ operation, detail }) => `${id}.${operation}: ${detail}`),
  );
  return problems.length > 0 ? { ok: false, problems } : { ok: true, integration };
}
