// What the main process knows about the computer, in the form in which the pages get it.
import type { Said } from '../language/said.ts';

export type CapabilityId =
  | 'shortcuts'
  | 'ui-automation'
  | 'app-control'
  | 'keyboard-injection'
  | 'media-session'
  | 'virtual-desktops'
  | 'caps-lock-undo'
  | 'notification-listener'
  | 'focus-context'
  | 'right-click-fix'
  | 'browser-choice'
  | 'silent-update'
  | 'share-hiding';

export interface CapabilityReportEntry {
  id: CapabilityId;
  label: string;
  available: boolean;
  /** Shown in place of the feature's control when it is missing. */
  reason: Said | null;
}

export type DisplayServer = 'wayland' | 'x11' | 'unknown';

/** Which input tools a Linux machine has. Empty elsewhere, and until the probe has ended. */
export type LinuxTools = Partial<Record<'xdotool' | 'ydotool' | 'wtype', boolean>>;

export interface MachineFacts {
  os: string;
  osName: string;
  displayServer: DisplayServer;
  /** Empty when unknown, and off Linux. */
  desktop: string;
  /** The name of the agent's shell. */
  shell: string;
  tools: LinuxTools;
}

export interface DataLocations {
  data: string;
  settings: string;
  log: string;
  memory: string;
  jobs: string;
  runs: string;
  /** The XDG configuration folder; empty off Linux. */
  configHome: string;
  /** False only on Linux, when the data folder lies outside `configHome`. */
  xdg: boolean;
}
