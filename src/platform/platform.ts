// All that Dorvane needs of a desktop runtime, and the running program's one instance of it.
import type { App } from './app.ts';
import type { BridgeTransport } from './bridge-transport.ts';
import type { Clipboard } from './clipboard.ts';
import type { Dialogs } from './dialogs.ts';
import type { Encryption } from './encryption.ts';
import type { Images } from './images.ts';
import type { Menus } from './menus.ts';
import type { Network } from './network.ts';
import type { Notifications } from './notifications.ts';
import type { Power } from './power.ts';
import type { Screen } from './screen.ts';
import type { Shell } from './shell.ts';
import type { Studio } from './studio.ts';
import type { Windows } from './windows.ts';
import type { Workers } from './workers.ts';

export interface Platform {
  app: App;
  bridge: BridgeTransport;
  clipboard: Clipboard;
  dialogs: Dialogs;
  encryption: Encryption;
  images: Images;
  menus: Menus;
  network: Network;
  notifications: Notifications;
  power: Power;
  screen: Screen;
  shell: Shell;
  studio: Studio;
  windows: Windows;
  workers: Workers;
}
