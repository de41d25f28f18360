// The kinds of programs and sites that a run worked in, told from its steps' arguments.
import type { ToolCall } from '../../agent/action.ts';
import { asString, type UnknownRecord } from '../../basics/records.ts';
import { isListed } from '../task-kind.ts';
import { appCategory } from './app-category.ts';
import type { ValueOf } from './schema.ts';
import { siteCategory } from './site-category.ts';

const MAX_PLACES = 6;
const ADDRESS_KEYS = ['url', 'href', 'address', 'site'];
const APP_KEYS = ['app', 'name', 'process', 'target'];
const IMPLIED_APPS = [
  ['browser', 'page.* tabs.* background.* url.*'],
  ['terminal', 'shell.*'],
  ['code_editor', 'code.*'],
] as const;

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

export function placesOf(calls: readonly ToolCall[]): {
  apps: ValueOf<'appCat'>[];
  sites: ValueOf<'siteCat'>[];
} {
  const apps: ValueOf<'appCat'>[] = [];
  const sites: ValueOf<'siteCat'>[] = [];
  for (const { tool, args } of calls) {
    apps.push(appOf(tool.toLowerCase(), args));
    sites.push(...ADDRESS_KEYS.map((key) => siteCategory(args[key])));
  }
  return {
    apps: mostUsed(apps.filter((app) => app !== 'unknown' && app !== 'other')),
    sites: mostUsed(sites.filter((site) => site !== 'unknown')),
  };
}
