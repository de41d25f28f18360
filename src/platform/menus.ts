// Pop-up menus and the tray icon.
import type { AppWindow } from './windows.ts';

export interface MenuItem {
  type?: 'normal' | 'separator' | 'checkbox' | 'radio';
  label?: string;
  enabled?: boolean;
  checked?: boolean;
  /** An edit command that the runtime carries out in the menu's window. */
  role?: 'cut' | 'copy' | 'paste' | 'selectAll';
  submenu?: MenuItem[];
  click?: () => void;
}

export interface Tray {
  setTooltip(text: string): void;
  setMenu(items: MenuItem[]): void;
  destroy(): void;
}

export interface Menus {
  /** Opens at the pointer, and resolves when the menu has closed. */
  popup(items: MenuItem[], window?: AppWindow): Promise<void>;
  /** Null where the host has no tray. */
  createTray(options: { iconPath: string; onClick: () => void }): Tray | null;
}
