// Asks the call who is in it: the Google Meet page through the browser helper, any other call through its window.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asList, asRecord, asString, asTrimmed, isFiniteNumber } from '../../../../shared/basics/records.ts';
import { ownNameIn } from '../../../../shared/meetings/own-mark.ts';
import type { MeetPlatform } from '../../../../shared/meetings/view.ts';
import { browserCommand } from '../../../abilities/browser/bridge/commands.ts';
import { isBrowserConnected } from '../../../abilities/browser/bridge/helpers-present.ts';
import { logger } from '../../../core/log/logger.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { getUiTree } from '../../../core/win32/controls.ts';
import { isOutdatedHelper } from '../calls/helper-page.ts';
import { refusalMessage, rosterScope } from '../calls/roster-scope.ts';
import { countReading, noteError, noteVia, type RosterVia, warnOnce } from './diagnostics.ts';
import { acceptName, describeRejections, validateRoster } from './not-names.ts';
import { namesFromUiTree } from './ui-tree-names.ts';

const log = logger('meet');

const PAGE_TIMEOUT_MS = 6000;

export interface RosterReading {
  /** Of everybody but the user, where the call marks the user. */
  names: string[];
  /** The user's name in the call; null when it is not marked. */
  ownName: string | null;
  activeSpeaker: string | null;
  /** How the page knew who speaks. */
  speakerSource: 'active-speaker' | 'caption';
  title: string;
  via: RosterVia;
  /** How many participants the call says it has. */
  count: number | null;
}

const NOTHING_READ: RosterReading = {
  names: [],
  ownName: null,
  activeSpeaker: null,
  speakerSource: 'active-speaker',
  title: '',
  via: 'none',
  count: null,
};

/** The call was read, and nobody else is in it. */
export function isAlone({ names, ownName, via, count }: RosterReading): boolean {
  if (names.length > 0 || via === 'none') return false;
  return count === null ? via === 'page' || ownName !== null : count <= 1;
}

function validNames(texts: readonly string[], platform: MeetPlatform, source: string): string[] {
  const { names, rejected } = validateRoster(texts, platform);
  if (rejected.size > 0) {
    countReading('rejected', texts.length - names.length);
    const refused = describeRejections(rejected);
    warnOnce(`refused texts from ${source} as names: ${refused} — this is the guard working, not a fault`);
  }
  return names;
}

function noPage(problem: string, warning: string): RosterReading {
  noteError(problem);
  warnOnce(warning);
  return NOTHING_READ;
}

async function readPage(platform: MeetPlatform): Promise<RosterReading> {
  if (!isBrowserConnected())
    return noPage(
      'the browser extension is not paired',
      'no browser is paired, so Google Meet cannot be asked who is in the call, and speakers will not be named',
    );
  const {
    ok,
    result,
    error = 'the page did not answer',
  } = await browserCommand('meet.roster', {}, PAGE_TIMEOUT_MS);
  if (!ok) {
    const advice = isOutdatedHelper(error)
      ? '. The paired extension is older than the program and lacks that command: reload it from the browser’s extensions page'
      : '';
    return noPage(
      error,
      `the page could not report who is in the call (${error}); every voice will be Speaker N until it does${advice}`,
    );
  }
  const { names, active, activeVia, title, count } = asRecord(result);
  const listed = asList(names).map((name) => asString(name));
  const texts = listed.filter((name) => ownNameIn(name) === null).map((name) => acceptName(name, platform));
  const speaker = typeof active === 'string' ? [acceptName(active, platform)] : [];
  return {
    names: validNames(texts, platform, 'the page'),
    ownName: listed.map(ownNameIn).find((name) => name !== null) ?? null,
    activeSpeaker: validateRoster(speaker, platform).names[0] ?? null,
    speakerSource: activeVia === 'caption' ? 'caption' : 'active-speaker',
    title: asTrimmed(title),
    via: 'page',
    count: isFiniteNumber(count) && count > 0 ? count : null,
  };
}

async function readWindow(platform: MeetPlatform, windowHandle: number | null): Promise<RosterReading> {
  const scope = rosterScope(windowHandle, true);
  if (!scope.ok) {
    countReading('unscoped');
    return noPage(scope.refusal, refusalMessage(scope.refusal));
  }
  const tree = await getUiTree(scope.hwnd);
  if (tree.error !== undefined)
    return noPage(tree.error, `the meeting window could not be read: ${tree.error}`);
  const { names, ownName, activeSpeaker, title, count } = namesFromUiTree(tree);
  return {
    names: validNames(names, platform, 'the meeting window'),
    ownName,
    activeSpeaker: validateRoster(activeSpeaker ? [activeSpeaker] : [], platform).names[0] ?? null,
    speakerSource: 'active-speaker',
    title,
    via: 'uia',
    count,
  };
}

async function readBestSource(platform: MeetPlatform, windowHandle: number | null): Promise<RosterReading> {
  if (platform === 'zoom' || platform === 'teams') return readWindow(platform, windowHandle);
  const page = await readPage(platform);
  if (page.names.length > 0 || isAlone(page)) return page;
  if (platform === 'unknown') return readWindow(platform, windowHandle);
  if (!FLAGS.meetRepair) return page;
  const inWindow = await readWindow(platform, windowHandle);
  if (inWindow.names.length > 0)
    warnOnce('the page could not say who is in the call, so the meeting window is read instead');
  return inWindow;
}

/** Never fails: what cannot be read has no names. */
export async function readRoster(
  platform: MeetPlatform,
  windowHandle: number | null,
): Promise<RosterReading> {
  countReading('attempts');
  try {
    const reading = await readBestSource(platform, windowHandle);
    if (reading.names.length > 0) countReading('withNames');
    if (reading.activeSpeaker) countReading('withSpeaker');
    noteVia(reading.via);
    return reading;
  } catch (error) {
    noteError(errorMessage(error));
    log.error('could not read who is in the call:', error);
    return NOTHING_READ;
  }
}
