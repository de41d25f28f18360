// What recognition knows of the window that a command was said in.
import type { FocusContext } from '../../../../shared/focus/focus-context.ts';
import { isBrowser } from '../../../../shared/focus/programs.ts';

export interface CommandContext {
  process: string;
  title: string;
  surface: string;
}

export function commandContext(focus: FocusContext | null | undefined): CommandContext {
  return { process: focus?.process ?? '', title: focus?.title ?? '', surface: focus?.kind ?? 'unknown' };
}

export function inBrowser({ process }: CommandContext): boolean {
  return isBrowser(process);
}

/** By the title of its page, which names the site in a word of its own. */
export function showsSite(context: CommandContext, name: string): boolean {
  return inBrowser(context) && context.title.toLowerCase().split(/\W+/).includes(name);
}
