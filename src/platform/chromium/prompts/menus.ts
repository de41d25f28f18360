// Pop-up menus as a floating panel at the pointer. This host has no tray.
import { clamp } from '../../../shared/basics/numbers.ts';
import type { Rect } from '../../../shared/geometry/rect.ts';
import type { MenuItem, Menus } from '../../menus.ts';
import type { Screen } from '../../screen.ts';
import type { AppWindow } from '../../windows.ts';
import { ChromiumWindow } from '../windows/chromium-window.ts';
import type { ChromiumWindows } from '../windows/windows.ts';
import { ask, escapeHtml, loadPrompt } from './prompt-page.ts';

const WIDTH = 280;
const HEIGHTS = { edges: 10, row: 28, separator: 9 };
const ROLE_LABELS = { cut: 'Cut', copy: 'Copy', paste: 'Paste', selectAll: 'Select All' };

function rowHtml({ type, label, role, enabled, checked, submenu }: MenuItem, index: number): string {
  if (type === 'separator') return '<hr>';
  const text = escapeHtml(label ?? (role ? ROLE_LABELS[role] : ''));
  const mark = checked ? (type === 'radio' ? '•' : '✓') : '';
  return `<button class="row" role="menuitem" value="${index}"${enabled === false ? ' disabled' : ''}><i>${mark}</i>${text}${submenu ? ' ›' : ''}</button>`;
}

function boundsFor(items: MenuItem[], screen: Screen, at: { x: number; y: number }): Rect {
  const area = screen.displayNearest(at).workArea;
  const wanted = items.reduce(
    (sum, { type }) => sum + (type === 'separator' ? HEIGHTS.separator : HEIGHTS.row),
    HEIGHTS.edges,
  );
  const height = Math.min(wanted, area.height);
  return {
    x: clamp(at.x, area.x, area.x + area.width - WIDTH),
    y: clamp(at.y, area.y, area.y + area.height - height),
    width: WIDTH,
    height,
  };
}

async function edit(target: AppWindow | undefined, command: string): Promise<void> {
  if (!(target instanceof ChromiumWindow) || target.isClosed()) return;
  const { tab } = await target.loadedPage();
  tab.tell('Input.dispatchKeyEvent', { type: 'rawKeyDown', commands: [command] });
  tab.tell('Input.dispatchKeyEvent', { type: 'keyUp' });
}

export function createMenus(windows: ChromiumWindows, screen: Screen): Menus {
  let open: AppWindow | undefined;

  /** A submenu takes its parent's place. */
  async function pickFrom(topItems: MenuItem[]): Promise<MenuItem | undefined> {
    const at = screen.pointer();
    open?.close();
    const menu = (open = windows.createUnlisted({
      name: 'menu',
      kind: 'floating',
      focusable: true,
      bridge: false,
    }));
    menu.on('blur', () => menu.close());
    let picked: MenuItem | undefined = { submenu: topItems };
    menu.setBounds(boundsFor(topItems, screen, at));
    loadPrompt(menu, 'Menu');
    menu.bringForward();
    while (picked?.submenu) {
      const items: MenuItem[] = picked.submenu;
      menu.setBounds(boundsFor(items, screen, at));
      const answer = await ask(
        menu,
        `<div class="list grow" role="menu" dir="auto" style="height: 100vh">${items.map(rowHtml).join('')}</div>`,
      );
      picked = answer && items[Number(answer.button)];
    }
    menu.close();
    return picked;
  }

  return {
    async popup(items, target) {
      const picked = windows.hasDisplay && items.length > 0 ? await pickFrom(items) : undefined;
      if (picked?.role) await edit(target, picked.role);
      picked?.click?.();
    },
    createTray: () => null,
  };
}
