// The desktop's services in memory. Each records what it was asked, and its answers can be set.
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { rm } from 'node:fs/promises';
import type { Clipboard, ClipboardContent } from '../../../src/platform/clipboard.ts';
import type { Dialogs, MessageBox } from '../../../src/platform/dialogs.ts';
import type { Encryption } from '../../../src/platform/encryption.ts';
import type { MenuItem, Menus, Tray } from '../../../src/platform/menus.ts';
import type { Network } from '../../../src/platform/network.ts';
import type { Notice, Notifications } from '../../../src/platform/notifications.ts';
import type { Power, PowerEvent } from '../../../src/platform/power.ts';
import type { Display, Screen } from '../../../src/platform/screen.ts';
import type { Shell } from '../../../src/platform/shell.ts';
import { Emitter } from '../../../src/shared/basics/emitter.ts';
import { containsPoint, type Point } from '../../../src/shared/geometry/rect.ts';
import { blankPicture } from './blank-picture.ts';

const MEDIA_TYPES = { text: 'text/plain', html: 'text/html', rtf: 'text/rtf', png: 'image/png' };

export class FakeClipboard implements Clipboard {
  content: ClipboardContent = {};
  /** What another program has put beside it. */
  marks: readonly string[] = [];
  readText = async () => this.content.text ?? '';
  writeText = async (text: string) => void (this.content = { text });
  read = async () => ({ ...this.content });
  write = async (content: ClipboardContent) => void (this.content = { ...content });
  formats = async () => [
    ...Object.entries(MEDIA_TYPES).flatMap(([format, type]) =>
      Reflect.get(this.content, format) ? [type] : [],
    ),
    ...this.marks,
  ];
}

export class FakeDialogs implements Dialogs {
  readonly shown: MessageBox[] = [];
  chosenButton = 0;
  chosenPaths: string[] = [];
  isSupported = () => true;
  open = async () => this.chosenPaths;
  save = async () => this.chosenPaths[0] ?? null;

  async message(box: MessageBox): Promise<number> {
    this.shown.push(box);
    return this.chosenButton;
  }
}

const LOCKED_KEY = Buffer.alloc(32, 6);

/**
 * Real encryption under a fixed key, so that a second fake host reads what the first one wrote. As with a keyring, what is
 * encrypted while that is locked opens later too.
 */
export class FakeEncryption implements Encryption {
  available = true;
  isLocked = false;
  key = Buffer.alloc(32, 7);
  isAvailable = () => this.available;

  encrypt(text: string): Buffer {
    if (!this.available) throw new Error('Encryption is not available.');
    const iv = randomBytes(12);
    const keyring = Buffer.of(Number(this.isLocked));
    const cipher = createCipheriv('aes-256-gcm', this.isLocked ? LOCKED_KEY : this.key, iv).setAAD(keyring);
    const body = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]);
    return Buffer.concat([keyring, iv, cipher.getAuthTag(), body]);
  }

  decrypt(bytes: Buffer): string {
    if (!this.available) throw new Error('Encryption is not available.');
    const isOfLocked = bytes[0] === 1;
    if (this.isLocked && !isOfLocked) throw new Error('The keyring is locked.');
    const key = isOfLocked ? LOCKED_KEY : this.key;
    const decipher = createDecipheriv('aes-256-gcm', key, bytes.subarray(1, 13));
    decipher.setAAD(bytes.subarray(0, 1)).setAuthTag(bytes.subarray(13, 29));
    return Buffer.concat([decipher.update(bytes.subarray(29)), decipher.final()]).toString('utf8');
  }
}

export class FakeMenus implements Menus {
  readonly popups: MenuItem[][] = [];
  tray: { tooltip: string; items: MenuItem[]; click: () => void } | undefined;
  popup = async (items: MenuItem[]) => void this.popups.push(items);

  createTray({ onClick }: { onClick: () => void }): Tray | null {
    const tray: NonNullable<FakeMenus['tray']> = { tooltip: '', items: [], click: onClick };
    this.tray = tray;
    return {
      setTooltip: (text) => void (tray.tooltip = text),
      setMenu: (items) => void (tray.items = items),
      destroy: () => void (this.tray = undefined),
    };
  }
}

export class FakeNetwork implements Network {
  online = true;
  proxy = 'DIRECT';
  secureDns: string[] = [];
  isOnline = () => this.online;
  resolveProxy = async () => this.proxy;
  useSecureDns = (servers: string[]) => void (this.secureDns = servers);
}

export class FakeNotifications implements Notifications {
  readonly shown: Notice[] = [];
  /** Those that were not taken away again. */
  readonly open = new Set<Notice>();
  isSupported = () => true;
  show = (notice: Notice) => {
    this.shown.push(notice);
    this.open.add(notice);
    return () => void this.open.delete(notice);
  };
  followDirection = () => {};
}

export class FakePower implements Power {
  readonly events = new Emitter<[PowerEvent]>();
  idle = 0;
  locked = false;
  on = (event: PowerEvent, listener: () => void) => this.events.on((name) => name === event && listener());
  idleSeconds = () => this.idle;
  isLocked = () => this.locked;
  displayHolds = 0;

  keepDisplayOn(): () => void {
    this.displayHolds++;
    return () => {
      this.displayHolds--;
    };
  }
}

export class FakeScreen implements Screen {
  readonly changes = new Emitter();
  attached: [Display, ...Display[]] = [
    {
      id: 1,
      bounds: { x: 0, y: 0, width: 1920, height: 1080 },
      workArea: { x: 0, y: 0, width: 1920, height: 1040 },
      scaleFactor: 1,
    },
  ];
  pointerAt: Point = { x: 960, y: 540 };
  displays = () => this.attached;
  primaryDisplay = () => this.attached[0];
  displayNearest = (point: Point) =>
    this.attached.find((display) => containsPoint(display.bounds, point)) ?? this.attached[0];
  onDisplaysChanged = this.changes.on;
  pointer = () => this.pointerAt;
  toLogical = (point: Point) => point;
  toPhysical = (point: Point) => point;
  listsMinimised = true;
  windowAt?: Screen['windowAt'];
  windowInFront?: Screen['windowInFront'];
  captureSources: Screen['captureSources'] = (kinds, thumbnailSize) =>
    Promise.all(
      (kinds.includes('screen') ? this.attached : []).map(async (display) => ({
        id: `screen:${display.id}:0`,
        name: 'Entire screen',
        displayId: display.id,
        thumbnail: thumbnailSize ? await blankPicture(thumbnailSize) : null,
      })),
    );
}

export class FakeShell implements Shell {
  readonly openedUrls: string[] = [];
  readonly openedPaths: string[] = [];
  readonly revealed: string[] = [];
  readonly trashed: string[] = [];
  openExternal = async (url: string) => void this.openedUrls.push(url);
  openPath = async (path: string) => void this.openedPaths.push(path);
  showInFolder = async (path: string) => void this.revealed.push(path);

  async trash(path: string): Promise<void> {
    await rm(path, { recursive: true });
    this.trashed.push(path);
  }
}
