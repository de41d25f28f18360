// What recognition knows of the window that a command was said in.
import type { FocusContext } from '../../../../shared/focus/focus-context.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';

export interface CommandContext {
  process: string;
  title: string;
  surface: string;
}

const BROWSERS = wordSet('chrome msedge firefox brave opera vivaldi arc comet ucbrowser');

export function commandContext(focus: FocusContext | null | undefined): CommandContext {
  return { process: focus?.process ?? '', title: focus?.title ?? '', surface: focus?.kind ?? 'unknown' };
}

export function inBrowser({ process }: CommandContext): boolean {
  return BROWSERS.has(process.toLowerCase());
}
