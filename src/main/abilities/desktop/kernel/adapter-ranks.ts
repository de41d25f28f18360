// Nothing calls it yet: which ways of acting (adapters) can do an action here, best first, and whether each can prove that
// it worked.

/** "domain" is an operation that only means something inside one application. */
export type ActionKind = 'navigate' | 'enter-text' | 'activate' | 'launch' | 'write-file' | 'read' | 'domain';

/** Breaks ties between equal scores. */
export const ADAPTER_ORDER = [
  'app-semantic',
  'chrome',
  'windows-uia',
  'keyboard',
  'vision-desktop',
  'pixels',
  'shell',
] as const;
export type AdapterId = (typeof ADAPTER_ORDER)[number];

export interface AdapterContext {
  /** The browser helper extension is ready. */
  inBrowser?: boolean;
  /** The foreground window's controls can be read through UI Automation. */
  hasUiaTree?: boolean;
  /** True unless it is false. */
  canSeePixels?: boolean;
  app?: string | null;
  /** An integration that offers the operation directly. */
  integration?: string | null;
  onDisk?: boolean;
}

export interface AdapterFit {
  adapter: AdapterId;
  /** From 0 to 1. */
  score: number;
  /** It can check the result afterwards. */
  verifiable: boolean;
  /** Completes a sentence to the user. */
  reason: string;
}

/** A fit below this is not offered. */
const USABLE = 0.2;

const checked = (adapter: AdapterId, score: number, reason: string): AdapterFit => ({
  adapter,
  score,
  verifiable: true,
  reason,
});
const blind = (adapter: AdapterId, score: number, reason: string): AdapterFit => ({
  ...checked(adapter, score, reason),
  verifiable: false,
});

const ON_DISK = checked('shell', 1, 'files on this machine, which can be checked directly afterwards');
const LAUNCHES = [
  checked('windows-uia', 0.9, 'Windows can start it and then confirm the window exists'),
  blind('shell', 0.5, 'starting the process directly, which does not prove a window opened'),
];
const IN_PAGE = checked(
  'chrome',
  0.95,
  'the page names its own controls, so the right one can be found and the result read back afterwards',
);
const BY_NAME = checked(
  'windows-uia',
  0.85,
  'this window exposes its controls to Windows by name, so the right one can be found rather than guessed at',
);
const BY_KEYBOARD = checked(
  'keyboard',
  0.6,
  'reaching the control by keyboard, with Windows confirming where the focus landed',
);
const BY_SIGHT = [
  blind(
    'vision-desktop',
    0.45,
    'reading the screen as a picture and acting on what it looks like — this can be checked against a later screenshot, but a changed screen is not proof the right thing was pressed',
  ),
  blind(
    'pixels',
    0.25,
    'clicking a coordinate. Nothing here can confirm what was under the pointer, only that the screen is now different',
  ),
];

function adapterRank(id: string): number {
  return ADAPTER_ORDER.findIndex((adapter) => adapter === id);
}

function isFileAction(kind: ActionKind, onDisk = false): boolean {
  return kind === 'write-file' || (kind === 'read' && onDisk);
}

export function rankAdapters(kind: ActionKind, context: AdapterContext = {}): AdapterFit[] {
  if (isFileAction(kind, context.onDisk)) return [ON_DISK];
  if (kind === 'launch') return [...LAUNCHES];
  if (kind === 'domain' && !context.integration) return [];

  const fits: AdapterFit[] = [];
  if (context.integration) {
    const reason = `${context.integration} exposes this operation directly, so the result can be checked in the application's own terms`;
    fits.push(checked('app-semantic', 1, reason));
  }
  if (context.inBrowser) fits.push(IN_PAGE);
  if (context.hasUiaTree) fits.push(BY_NAME);
  if (context.hasUiaTree && (kind === 'activate' || kind === 'enter-text')) fits.push(BY_KEYBOARD);
  if (context.canSeePixels !== false) fits.push(...BY_SIGHT);
  return fits
    .filter((fit) => fit.score >= USABLE)
    .sort((one, other) => other.score - one.score || adapterRank(one.adapter) - adapterRank(other.adapter));
}

/** Why nothing can do it, or null when something can. */
export function unsupportedReason(kind: ActionKind, context: AdapterContext = {}): string | null {
  if (rankAdapters(kind, context).length > 0) return null;
  return kind === 'domain'
    ? `${context.app || 'This application'} does not expose its own operations to Dorvane, and this is a request that only means something inside it. Clicking where the control looks like it is would not be a weaker version of doing it — it would be a different thing that cannot be checked.`
    : 'Nothing on this machine can reach that: there is no page, no window Windows can read, and no screen to look at.';
}
