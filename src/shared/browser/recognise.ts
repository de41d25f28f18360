// Telling which browser something belongs to: a Windows program id, an executable, a request, an install folder.
import { orElse } from '../basics/attempt.ts';
import type { BrowserId } from './browsers.ts';

type Rules = readonly (readonly [BrowserId, RegExp])[];

const PROGRAM_IDS: Rules = [
  ['msedge', /^MSEdge(?:HTM|[BDS]HTML)/i],
  ['brave', /^Brave(?:[BD]?HTML|SSHTM)/i],
  ['opera', /^Opera/i],
  ['vivaldi', /^Vivaldi/i],
  ['chromium', /^Chromium/i],
  ['chrome', /^Chrome(?:[BD]?HTML|SSHTM)?(?:\.|$)/i],
];

/** Chromium's executable is also called chrome.exe, so its folder is tested first. */
const EXECUTABLES: Rules = [
  ['brave', /\\bravesoftware\\|\\brave\.exe$/],
  ['msedge', /\\microsoft\\edge|\\msedge\.exe$/],
  ['opera', /\\opera(?: gx)?\\|\\opera\.exe$/],
  ['vivaldi', /\\vivaldi\\|\\vivaldi\.exe$/],
  ['chromium', /\\chromium\\/],
  ['chrome', /\\google\\chrome|\\chrome\.exe$/],
];

/** Every one of them names Chromium as a brand, so that name tells nothing. */
const HEADERS: readonly { id: BrowserId; product?: RegExp; brand: RegExp }[] = [
  { id: 'msedge', product: /\bEdg(?:A|iOS)?\//, brand: /"Microsoft Edge"/i },
  { id: 'opera', product: /\bOPR\//, brand: /"Opera(?: GX)?"/i },
  { id: 'vivaldi', product: /\bVivaldi\//, brand: /"Vivaldi"/i },
  { id: 'brave', brand: /"Brave"/i },
  { id: 'chrome', brand: /"Google Chrome"/i },
];

export interface InstallRoots {
  local?: string;
  programs?: string;
  programsX86?: string;
}

const INSTALL_LOCATIONS: readonly [BrowserId, roots: (keyof InstallRoots)[], path: string][] = [
  ['chrome', ['programs', 'programsX86', 'local'], 'Google\\Chrome\\Application\\chrome.exe'],
  ['msedge', ['programsX86', 'programs'], 'Microsoft\\Edge\\Application\\msedge.exe'],
  ['brave', ['programs', 'programsX86', 'local'], 'BraveSoftware\\Brave-Browser\\Application\\brave.exe'],
  ['opera', ['local'], 'Programs\\Opera\\opera.exe'],
  ['opera', ['local'], 'Programs\\Opera GX\\opera.exe'],
  ['opera', ['programs'], 'Opera\\opera.exe'],
  ['vivaldi', ['local', 'programs'], 'Vivaldi\\Application\\vivaldi.exe'],
  ['chromium', ['local', 'programs'], 'Chromium\\Application\\chrome.exe'],
];

const PROG_ID_LINE = /^[ \t]*ProgId[ \t]+REG_\w+[ \t]+(\S.*)$/im;

function firstMatch(rules: Rules, text: string): BrowserId | null {
  return rules.find(([, pattern]) => pattern.test(text))?.[0] ?? null;
}

export function browserFromProgId(progId: string | null): BrowserId | null {
  return firstMatch(PROGRAM_IDS, progId?.trim() ?? '');
}

export function progIdFromRegOutput(text: string): string | null {
  return PROG_ID_LINE.exec(text)?.[1]?.trimEnd() ?? null;
}

export function browserFromExePath(path: string): BrowserId | null {
  return firstMatch(EXECUTABLES, path.replaceAll('/', '\\').toLowerCase());
}

export function browserFromHeaders(userAgent: string, clientHints: string): BrowserId | null {
  return (
    HEADERS.find(({ product, brand }) => product?.test(userAgent) || brand.test(clientHints))?.id ?? null
  );
}

export function installedBrowsers(roots: InstallRoots, exists: (path: string) => boolean): BrowserId[] {
  const isUnder = (root: string | undefined, path: string) =>
    orElse(() => Boolean(root && exists(`${root.replace(/[\\/]+$/, '')}\\${path}`)), false);
  const found: BrowserId[] = [];
  for (const [id, names, path] of INSTALL_LOCATIONS) {
    if (!found.includes(id) && names.some((name) => isUnder(roots[name], path))) found.push(id);
  }
  return found;
}
