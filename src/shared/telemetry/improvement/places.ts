// The kinds of programs and sites that a run worked in, told from its steps' arguments.
import { asRecord, asString, isRecord, parseJson, type UnknownRecord } from '../../basics/records.ts';
import { isListed } from '../task-kind.ts';
import { appCategory } from './app-category.ts';
import type { ValueOf } from './schema.ts';
import { siteCategory } from './site-category.ts';

const MAX_PLACES = 6;
const MAX_STEP_ARGS = 200;
const ADDRESS_KEYS = ['url', 'href', 'address', 'site'];
const APP_KEYS = ['app', 'name', 'process', 'target'];
const IMPLIED_APPS = [
  ['browser', 'page.* tabs.* background.* url.*'],
  ['terminal', 'shell.*'],
  ['code_editor', 'code.*'],
] as const;

export interface StepArgs {
  tool: string;
  /** An object, or its JSON text. */
  args: unknown;
}

export function stepArgsFromTrace(entries: readonly { kind: string; detail?: unknown }[]): StepArgs[] {
  return entries
    .flatMap(({ kind, detail }) => {
      const { tool, args } = asRecord(detail);
      return kind === 'step' && typeof tool === 'string' && args !== undefined ? [{ tool, args }] : [];
    })
    .slice(0, MAX_STEP_ARGS);
}

function argsObject(args: unknown): UnknownRecord | undefined {
  const value = typeof args === 'string' ? parseJson(args) : args;
  return isRecord(value) ? value : undefined;
}

function appOf(tool: string, args: UnknownRecord): ValueOf<'appCat'> {
  if (isListed(tool, 'app.* screen.*'))
    return appCategory(APP_KEYS.map((key) => asString(args[key])).find(Boolean));
  return IMPLIED_APPS.find(([, tools]) => isListed(tool, tools))?.[0] ?? 'unknown';
}

function mostUsed<Place>(places: Place[]): Place[] {
  return [...Map.groupBy(places, (place) => place)]
    .sort(([, first], [, second]) => second.length - first.length)
    .slice(0, MAX_PLACES)
    .map(([place]) => place);
}

export function placesOf(stepArgs: readonly StepArgs[]): {
  apps: ValueOf<'appCat'>[];
  sites: ValueOf<'siteCat'>[];
} {
  const apps: ValueOf<'appCat'>[] = [];
  const sites: ValueOf<'siteCat'>[] = [];
  for (const step of stepArgs) {
    const args = argsObject(step.args);
    if (!args) continue;
    apps.push(appOf(step.tool.toLowerCase(), args));
    sites.push(...ADDRESS_KEYS.map((key) => siteCategory(args[key])));
  }
  return {
    apps: mostUsed(apps.filter((app) => app !== 'unknown' && app !== 'other')),
    sites: mostUsed(sites.filter((site) => site !== 'unknown')),
  };
}
