// The desktop services that Electron offers almost as we need them.
import type { EventEmitter } from 'node:events';
import {
  app,
  net,
  Notification,
  powerMonitor,
  powerSaveBlocker,
  safeStorage,
  session,
  shell,
} from 'electron';
import type { Encryption } from '../../encryption.ts';
import type { Network } from '../../network.ts';
import type { Notifications } from '../../notifications.ts';
import { NoticeCards } from '../../notice-cards.ts';
import { openForPerson } from '../../own-environment.ts';
import type { Power } from '../../power.ts';
import type { Shell } from '../../shell.ts';
import { electronWindows } from '../windows/windows.ts';
import { electronScreen } from './screen.ts';

export const electronEncryption: Encryption = {
  isAvailable: () => safeStorage.isEncryptionAvailable(),
  encrypt: (text) => safeStorage.encryptString(text),
  decrypt: (bytes) => safeStorage.decryptString(bytes),
};

export const electronNetwork: Network = {
  isOnline: () => net.isOnline(),
  resolveProxy: (url) => session.defaultSession.resolveProxy(url),
  useSecureDns: (servers) =>
    app.configureHostResolver({ secureDnsMode: 'automatic', secureDnsServers: servers }),
};

/** A notification that is collected as garbage loses its click, and Windows keeps old ones clickable. */
const recentNotifications: Notification[] = [];
const KEPT_NOTIFICATIONS = 50;

const cards = new NoticeCards(electronWindows.create, electronScreen);

export const electronNotifications: Notifications = {
  isSupported: () => Notification.isSupported(),
  show(notice) {
    const { title, body, silent = false, toastXml, staysUntilAnswered = false, onClick, onFailed } = notice;
    if (staysUntilAnswered && !Notification.isSupported()) return cards.show(notice);
    const isToast = toastXml !== undefined && process.platform === 'win32';
    const timeoutType = staysUntilAnswered ? 'never' : 'default';
    const notification = new Notification(isToast ? { toastXml } : { title, body, silent, timeoutType });
    let takeAway = () => notification.close();
    notification.on('click', () => onClick?.());
    notification.on('failed', (_event, reason) => {
      if (onFailed) onFailed(reason);
      else if (staysUntilAnswered) takeAway = cards.show(notice);
    });
    if (recentNotifications.push(notification) > KEPT_NOTIFICATIONS) recentNotifications.shift();
    notification.show();
    return () => takeAway();
  },
  followDirection: (direction) => cards.followDirection(direction),
};

export const electronPower: Power = {
  on(event, listener) {
    const events: EventEmitter = powerMonitor;
    const happened = () => listener();
    events.on(event, happened);
    return () => void events.off(event, happened);
  },
  idleSeconds: () => powerMonitor.getSystemIdleTime(),
  isLocked: () => powerMonitor.getSystemIdleState(1) === 'locked',
  keepDisplayOn() {
    const blocker = powerSaveBlocker.start('prevent-display-sleep');
    return () => void powerSaveBlocker.stop(blocker);
  },
};

export const electronShell: Shell = {
  openExternal: (url) => openForPerson(() => shell.openExternal(url)),
  async openPath(path) {
    const failure = await openForPerson(() => shell.openPath(path));
    if (failure) throw new Error(failure);
  },
  showInFolder: async (path) => shell.showItemInFolder(path),
  trash: (path) => shell.trashItem(path),
};
