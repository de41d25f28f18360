// Keeps a run in one browser tab, so that switching tabs does not send its clicks elsewhere.
import { factsOf } from '../../../../shared/agent/tool-facts.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';

const TAB_IS_GONE = /no tab with id|tab (?:was )?closed|invalid tab id|tab not found/i;

export interface TabBinding {
  id: number | null;
  how: 'first-read' | 'opened' | 'activated' | 'navigated' | 'addressed' | null;
  /** The browser is asked for its current tab only once in a run. */
  asked: boolean;
}

function tabNumber(value: unknown): number | null {
  const number = Number(value);
  return Number.isFinite(number) && number > 0 ? number : null;
}

function bind(binding: TabBinding, id: number | null | undefined, how: TabBinding['how']): void {
  if (id) Object.assign(binding, { id, how });
}

export function newTabBinding(): TabBinding {
  return { id: null, how: null, asked: false };
}

function namedTab(args: UnknownRecord = {}): number | null {
  return tabNumber(args.tabId ?? args.tab);
}

export function reportedTab(text: string): number | null {
  return tabNumber(/"tabId"\s*:\s*(\d+)/.exec(text)?.[1]);
}

const worksInTab = (tool: string) => factsOf(tool)?.inTab !== undefined;
const needsTab = (tool: string, args?: UnknownRecord) => worksInTab(tool) && namedTab(args) === null;

export function shouldPin(tool: string, args: UnknownRecord | undefined, binding: TabBinding): boolean {
  return binding.id === null && !binding.asked && needsTab(tool, args);
}

export function pinTab(binding: TabBinding, tab: number | null | undefined): void {
  binding.asked = true;
  if (binding.id === null) bind(binding, tab, 'first-read');
}

export function withBoundTab(
  tool: string,
  args: UnknownRecord | undefined,
  binding: TabBinding,
): UnknownRecord {
  return binding.id !== null && needsTab(tool, args) ? { ...args, tabId: binding.id } : (args ?? {});
}

/** Follows the run to the tab that a step opened or worked in, and lets go of one that is gone. */
export function learnTab(
  tool: string,
  args: UnknownRecord | undefined,
  result: { ok: boolean; text: string },
  binding: TabBinding,
): void {
  const named = namedTab(args);
  const reported = reportedTab(result.text);
  const isLost = result.ok
    ? tool === 'tabs.close' && named === binding.id
    : TAB_IS_GONE.test(result.text) && (named === null || named === binding.id);
  if (isLost) Object.assign(binding, { id: null, how: null });
  if (isLost || !result.ok) return;

  if (tool === 'tabs.open' || tool === 'app.open') bind(binding, reported, 'opened');
  else if (tool === 'tabs.activate') bind(binding, named, 'activated');
  else if (tool === 'page.navigate') bind(binding, reported ?? named, 'navigated');
  else if (factsOf(tool)?.inTab === 'changes' && named !== null && named !== binding.id)
    bind(binding, named, 'addressed');
  else if (binding.id === null && worksInTab(tool)) bind(binding, reported, 'first-read');
}
