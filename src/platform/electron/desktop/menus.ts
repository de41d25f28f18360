// Native pop-up menus and the tray icon. Our menu items are a subset of Electron's templates.
import { Menu, nativeImage, Tray } from 'electron';
import type { MenuItem, Menus } from '../../menus.ts';
import { nativeWindowOf } from '../windows/window.ts';

const TRAY_ICON_SIZE = { width: 20, height: 20 };

/** Electron checks the first item of a radio group that has none checked, and a choice may span several groups. */
function templateOf(items: MenuItem[]): MenuItem[] {
  return items.map((item) => ({
    ...item,
    ...(item.type === 'radio' && !item.checked && { type: 'checkbox' }),
    ...(item.submenu && { submenu: templateOf(item.submenu) }),
  }));
}

export const electronMenus: Menus = {
  popup: (items, window) =>
    new Promise((resolve) =>
      Menu.buildFromTemplate(templateOf(items)).popup({ window: nativeWindowOf(window), callback: resolve }),
    ),
  createTray({ iconPath, onClick }) {
    const tray = new Tray(nativeImage.createFromPath(iconPath).resize(TRAY_ICON_SIZE));
    tray.on('click', () => onClick());
    return {
      setTooltip: (text) => tray.setToolTip(text),
      setMenu: (items) => tray.setContextMenu(Menu.buildFromTemplate(templateOf(items))),
      destroy: () => tray.destroy(),
    };
  },
};
