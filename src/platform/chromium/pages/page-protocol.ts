// What the host and its script in the page agree on, apart from the bridge's messages.
import type { ContextMenuRequest } from '../../windows.ts';

export const BRIDGE_PATH = '/host/bridge';

/** The empty page that a window holds until it is loaded. */
export const BLANK_PATH = '/host/blank/';

/** The function through which the script reports to the host. The script takes it away from the page. */
export const REPORT_BINDING = 'dorvaneHostReport';

/** The code with which the socket of a page is closed whose place another has taken. */
export const REPLACED_CODE = 4001;

/** Where a page that was opened in the user's own browser keeps its secret across reloads. */
export const VISITOR_SECRET_KEY = 'dorvane-secret';

export interface PageSetup {
  name: string;
  /** In place of the page's own. */
  title?: string;
  origin: string;
  /** Absent for a window without the bridge. */
  secret?: string;
}

/** For a page of the studio. */
export interface StudioSetup {
  origin: string;
  /** Present for a page that talks over a port. */
  secret?: string;
}

/** The name under which a port's records cross the socket. */
export const PORT_CHANNEL = 'port';

export type PageReport =
  | { kind: 'window-request'; url: string }
  | { kind: 'context-menu'; request: ContextMenuRequest }
  | { kind: 'files'; id: number; count: number }
  | { kind: 'pressed' };

export type Reporter = (report: PageReport) => void;

/** The global map, by the id of their report, of the files whose paths the script is waiting for. */
export const HELD_FILES = 'dorvaneHeldFiles';

export interface HeldFiles {
  files: File[];
  release(paths: string[]): void;
}
