// What recognition knows of the window that a command was said in.
import type { DefaultApps } from '../../../../shared/commands/default-apps.ts';
import type { FocusContext } from '../../../../shared/focus/focus-context.ts';
import { isBrowser } from '../../../../shared/focus/programs.ts';
import { getSettings } from '../../../core/store/settings.ts';

export interface CommandContext {
  process: string;
  title: string;
  surface: string;
  /** What the user chose as their mail and their calendar. */
  apps?: DefaultApps;
}

export function commandContext(focus: FocusContext | null | undefined): CommandContext {
  const { defaultMailApp, defaultCalendarApp } = getSettings();
  return {
    process: focus?.process ?? '',
    title: focus?.title ?? '',
    surface: focus?.kind ?? 'unknown',
    apps: { defaultMailApp, defaultCalendarApp },
  };
}

export function inBrowser({ process }: CommandContext): boolean {
  return isBrowser(process);
}

/** By the title of its page, which names the site in a word of its own. */
export function showsSite(context: CommandContext, name: string): boolean {
  return inBrowser(context) && context.title.toLowerCase().split(/\W+/).includes(name);
}
