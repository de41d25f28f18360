// Telling which browser something belongs to: a Windows program id, an executable, a request.
import { orElse } from '../basics/attempt.ts';
import { BROWSER_IDS, type BrowserId } from './browsers.ts';
import { type InstallRoots, programPaths } from './install-places.ts';

type Rules = readonly (readonly [BrowserId, RegExp])[];

const PROGRAM_IDS: Rules = [
  ['msedge', /^MSEdge(?:HTM|[BDS]HTML)/i],
  ['brave', /^Brave(?:[BD]?HTML|SSHTM)/i],
  ['opera', /^Opera/i],
  ['vivaldi', /^Vivaldi/i],
  ['chromium', /^Chromium/i],
  ['chrome', /^Chrome(?:[BD]?HTML|SSHTM)?(?:\.|$)/i],
];

/** Chromium's executable is also called chrome, so its folder is tested first. Only on Windows is there an ending. */
const EXECUTABLES: Rules = [
  ['brave', /\\bravesoftware\\|\\brave(?:\.exe)?$/],
  ['msedge', /\\microsoft\\edge|\\msedge(?:\.exe)?$/],
  ['opera', /\\opera(?: gx)?\\|\\opera(?:\.exe)?$/],
  ['vivaldi', /\\vivaldi\\|\\vivaldi(?:\.exe|-bin)?$/],
  ['chromium', /\\chromium(?:-[^\\]+)?\\/],
  ['chrome', /\\google\\chrome|\\chrome(?:\.exe)?$/],
];

/** Every one of them names Chromium as a brand, so that name tells nothing. */
const HEADERS: readonly { id: BrowserId; product?: RegExp; brand: RegExp }[] = [
  { id: 'msedge', product: /\bEdg(?:A|iOS)?\//, brand: /"Microsoft Edge"/i },
  { id: 'opera', product: /\bOPR\//, brand: /"Opera(?: GX)?"/i },
  { id: 'vivaldi', product: /\bVivaldi\//, brand: /"Vivaldi"/i },
  { id: 'brave', brand: /"Brave"/i },
  { id: 'chrome', brand: /"Google Chrome"/i },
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

/** A place that cannot be looked at holds none. */
export function installedBrowsers(roots: InstallRoots, exists: (path: string) => boolean): BrowserId[] {
  const isThere = (path: string) => orElse(() => exists(path), false);
  return BROWSER_IDS.filter((browser) => programPaths(browser, roots).some(isThere));
}
