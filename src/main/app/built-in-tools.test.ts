// Holds every tool that the program registers to what the rest of the agent expects of it.
import { expect, test } from 'vitest';
import { useFakeHost } from '../../../test/support/fake-host/use-fake-host.ts';
import { shippedPrompts } from '../../../test/support/prompts.ts';
import { coverageOf, isObservation } from '../agent/reasoning/goal/coverage.ts';
import { extractJsonObject } from '../agent/reasoning/reply/json-object.ts';
import { agentSystemPrompt } from '../agent/loop/prompt/system-prompt.ts';
import { placeOutside } from '../agent/safety/places.ts';
import { fullEntry, lineSentinel } from '../agent/tools/prompt/tool-index.ts';
import { registeredTools } from '../agent/tools/registry.ts';
import type { Tool } from '../agent/tools/tool.ts';
import { lazy } from '../../shared/basics/lazy.ts';
import { asRecord, type UnknownRecord } from '../../shared/basics/records.ts';
import { toolUnavailable } from '../core/machine/capabilities.ts';
import { replacePlaceholders, writeReference } from '../core/routes/server-prompts.ts';
import { REGISTRATIONS } from './features.ts';

const host = useFakeHost({ os: 'win32' });

const registerAll = lazy(() => {
  for (const register of REGISTRATIONS) register();
});

/** A path as the examples write them: "~/a.txt", or "D:\\a.txt". */
const EXAMPLE_PATH = /"(\w+)"\??:[^"{}]*"((?:~|[A-Z]:\\)[^"]*)"/g;

/** The arguments that hold a path in the tool's example, and that its `paths` does not tell of. */
function undeclaredPaths({ name, args }: Tool): string[] {
  const example = extractJsonObject(args) ?? '';
  const callWith = (key: string, path: string): UnknownRecord => {
    if (!example.includes(path)) return { [key]: path };
    const isOther = (value: unknown) => typeof value === 'string' && JSON.stringify(value) !== `"${path}"`;
    try {
      return asRecord(JSON.parse(example, (_key, value: unknown) => (isOther(value) ? '' : value)));
    } catch {
      return { [key]: path };
    }
  };
  return [...args.matchAll(EXAMPLE_PATH)].flatMap(([, key = '', path = '']) =>
    placeOutside([], name, callWith(key, path)) === undefined ? key : [],
  );
}

function faultsOf(tool: Tool): string[] {
  const faults: string[] = [];
  replacePlaceholders(fullEntry(tool) + (tool.integration ? '' : lineSentinel(tool.name)), (reference) => {
    if (!shippedPrompts().get(writeReference(reference)))
      faults.push(`no prompt ${writeReference(reference)}`);
    return '';
  });
  if (!/^(?:wait|[a-z]+\.[\w.-]+)$/.test(tool.name)) faults.push('not named family.verb');
  if (coverageOf(tool.name).kind === 'unclassified') faults.push('no verifier row');
  if (tool.actionClass === 'outward' && isObservation(tool.name))
    faults.push('acts outward, yet only observes');
  for (const key of undeclaredPaths(tool)) faults.push(`"${key}" is a path, and its paths leave it out`);
  return faults.map((fault) => `${tool.name}: ${fault}`);
}

test('every built-in tool has its verifier row and the prompts that it refers to', () => {
  registerAll();
  expect(registeredTools().map((tool) => tool.name)).toContain('shell.run');
  expect(registeredTools().flatMap(faultsOf)).toEqual([]);
});

test.each(['win32', 'linux'] as const)('on %s the agent is sent to no tool that is missing there', (os) => {
  registerAll();
  host().app.os = os;
  const prompt = replacePlaceholders(
    agentSystemPrompt(),
    (reference) => shippedPrompts().get(writeReference(reference)) ?? '',
  );
  const named = new Set(prompt.match(/\b[a-z]+\.[a-z]+(?:-[a-z]+)*\b/g));
  expect(named).toContain('page.read');
  const registered = registeredTools().map(({ name }) => name);
  const families = new Set(registered.map((name) => name.split('.')[0]));
  const missing = [...named].filter(
    (name) => families.has(name.split('.')[0]) && (!registered.includes(name) || toolUnavailable(name)),
  );
  expect(missing).toEqual([]);
});
