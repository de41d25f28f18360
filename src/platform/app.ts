// The program's identity, folders and life cycle.
import type { Unsubscribe } from '../shared/basics/emitter.ts';

export interface AppPaths {
  /** The per-user data folder. It exists. */
  userData: string;
  /** The folder that holds every program's data folder. */
  appData: string;
  home: string;
  temp: string;
  desktop: string;
  documents: string;
  downloads: string;
  pictures: string;
  videos: string;
  music: string;
  /** The program that was started. */
  exe: string;
  /** Holds `resources/`, `browser-extension/`, `server/prompts/` and `server/skills/library/` as plain files that other processes can read. */
  root: string;
}

export interface LoginItem {
  openAtLogin: boolean;
  args: string[];
  /** Read only: the item is there, but the user has switched it off in the system's settings. */
  blocked?: boolean;
}

export interface App {
  readonly host: 'electron' | 'chromium' | 'fake';
  /** Features ask this and never `process.platform`, so that their Windows paths can be tested anywhere. */
  readonly os: NodeJS.Platform;
  readonly version: string;
  readonly isPackaged: boolean;
  /** The command line without the runtime and its script. */
  readonly args: readonly string[];
  readonly paths: AppPaths;
  /** The system's language, such as "ar-EG". */
  locale(): string;

  whenReady(): Promise<void>;
  /** False when another instance runs; that one has then been handed this one's command line. */
  requestSingleInstance(): Promise<boolean>;
  onSecondInstance(listener: (args: string[]) => void): Unsubscribe;
  /** Makes the system open `scheme://` addresses with this program. Absent on a host that is never installed. */
  registerUrlScheme?(scheme: string): boolean;
  /** The identity under which Windows groups the program's windows and notifications. Absent off Windows. */
  setAppId?(id: string): void;
  /** Null where the runtime keeps no login items. */
  readonly loginItem: { get(args: string[]): LoginItem; set(item: LoginItem): void } | null;
  /** macOS only: whether the program may watch the keyboard. With `prompt`, the system asks the user when not. */
  isTrustedAccessibilityClient?(prompt: boolean): boolean;
  microphoneAccess(): 'granted' | 'denied' | 'restricted' | 'not-determined' | 'unknown';

  /** Awaits the quit listeners in order, closes every window and worker, and exits. Signals end up here too. */
  quit(): void;
  onQuit(listener: () => void | Promise<void>): Unsubscribe;
  /** Exits at once, without the quit listeners. */
  exit(code: number): void;
  /** Starts the program again once this process has exited. */
  relaunch(args?: string[]): void;
}
