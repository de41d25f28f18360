// The rows that the tray's menu and the bar's share. Each gives a list, which is empty where the row does not apply.
import { platform } from '../../../platform/current.ts';
import type { MenuItem } from '../../../platform/menus.ts';
import { type PageRoute, showMainWindow } from '../../core/windows/main-window.ts';
import { agentInMenus, barInMenus, dictationInMenus } from './menu-slots.ts';
import { menuText } from './menu-texts.ts';

/** The groups that have rows, with a separator between each two. */
export function separated(...groups: MenuItem[][]): MenuItem[] {
  return groups
    .filter((group) => group.length > 0)
    .flatMap((group, index): MenuItem[] => (index === 0 ? group : [{ type: 'separator' }, ...group]));
}

export function pageRow(label: string, route: PageRoute): MenuItem {
  return { label, click: () => showMainWindow(route) };
}

export function quitRow(): MenuItem {
  return { label: menuText('Quit Dorvane'), click: () => platform().app.quit() };
}

export function agentRows(): MenuItem[] {
  const agent = agentInMenus.current;
  if (!agent) return [];
  const label = menuText(agent.isListening() ? 'Stop listening' : 'Talk to the agent');
  return [{ label, click: () => agent.toggleListening('the tray menu') }];
}

export function lastTranscriptRows(): MenuItem[] {
  const dictation = dictationInMenus.current;
  if (!dictation) return [];
  // Read at the click: the tray's menu outlives many dictations.
  const click = () => void platform().clipboard.writeText(dictation.lastTranscript());
  return [{ label: menuText('Copy last transcript'), enabled: dictation.lastTranscript() !== '', click }];
}

export function barPositionRows(): MenuItem[] {
  const bar = barInMenus.current;
  return bar ? [{ label: menuText('Reset bar position'), click: () => bar.resetPosition() }] : [];
}
