// Asks Shazam's web site instead, in a background tab of the user's browser. It listens through the microphone.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asRecord, asString, asStrings, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import type { CommandResult } from '../../../../shared/browser/protocol.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import { openBackgroundTab } from '../../../abilities/browser/bridge/background-tab.ts';
import { browserCommand } from '../../../abilities/browser/bridge/commands.ts';
import { isBrowserConnected } from '../../../abilities/browser/bridge/helpers-present.ts';
import { openTabs } from '../../../abilities/browser/bridge/open-tabs.ts';
import { logger } from '../../../core/log/logger.ts';
import { outsideAddress } from '../../../core/net/addresses.ts';
import type { SongMatch } from '../match.ts';
import { quotedSong } from './direct.ts';
import {
  bestSongFromProbe,
  type PageReading,
  readShazamNotices,
  shazamTrackPath,
  type ShazamPageSong,
  songFromTrackAddress,
} from './page-song.ts';

const log = logger('song');

const SITE = 'shazam.com';
const SHAZAM_LISTEN_MS = 18_000;
const SHAZAM_RESULT_GRACE_MS = 8000;
const POLL_MS = 600;
/** How long the page may take to tell its song after its address has changed. */
const HEAD_CATCH_UP_MS = 4000;
const OPEN_MS = 25_000;
const START_MS = 15_000;
const LIGHT_PROBE_MS = 4000;
const FULL_PROBE_MS = 10_000;
const TAB_COMMAND_MS = 5000;

const EXACT_CONFIDENCE = 0.95;
const ADDRESS_CONFIDENCE = 0.85;

const HEADPHONES_ADVICE = said(
  'it listens through the microphone, so the song has to be audible in the room (on headphones, press the Shazam extension button in Chrome instead)',
);

const NO_ANSWER = said('no answer');

interface BrowserShazamOutcome {
  status:
    | 'matched'
    | 'no-match'
    | 'timeout'
    | 'cancelled'
    | 'failed'
    | 'no-browser'
    | 'old-extension'
    | 'mic-blocked'
    | 'needs-permission'
    | 'no-button';
  note: Sayable;
  match?: SongMatch;
}

interface BrowserShazamOptions {
  signal?: AbortSignal;
  onProgress?(text: Sayable): void;
  listenMs?: number;
  resultGraceMs?: number;
}

const outcome = (status: BrowserShazamOutcome['status'], note: Sayable): BrowserShazamOutcome => ({
  status,
  note,
});
const CANCELLED = outcome('cancelled', 'cancelled');

function matchedOutcome(song: ShazamPageSong, exact: boolean): BrowserShazamOutcome {
  const { url: _, ...named } = song;
  const confidence = exact ? EXACT_CONFIDENCE : ADDRESS_CONFIDENCE;
  return {
    status: 'matched',
    note: `Shazam: ${quotedSong(song)}${exact ? '' : ' (read from the Shazam address)'}`,
    match: { ...named, source: 'shazam', confidence, app: 'Shazam' },
  };
}

const matchedReading = ({ song, exact }: PageReading) => matchedOutcome(song, exact);

class ShazamTabWatch {
  readonly #tabId: number;
  readonly #options: BrowserShazamOptions;
  /** Tabs that were open before can't show the answer. */
  readonly #openBefore: ReadonlySet<number>;
  #trackPageAt: number | undefined;
  #misses = 0;
  #lastNotice: string | null = null;

  constructor(tabId: number, openBefore: ReadonlySet<number>, options: BrowserShazamOptions) {
    this.#tabId = tabId;
    this.#openBefore = openBefore;
    this.#options = options;
  }

  async run(): Promise<BrowserShazamOutcome> {
    const { onProgress, listenMs = SHAZAM_LISTEN_MS, resultGraceMs = SHAZAM_RESULT_GRACE_MS } = this.#options;
    onProgress?.(said('Asking Shazam…'));
    const started = await browserCommand('shazam.start', { tabId: this.#tabId }, START_MS);
    if (!started.ok) return whyNotStarted(started);
    const refusal = refusalOf(started);
    if (refusal) return refusal;
    onProgress?.(said('Shazam is listening…'));
    return this.#watch(listenMs + resultGraceMs);
  }

  async #watch(watchMs: number): Promise<BrowserShazamOutcome> {
    const { signal } = this.#options;
    const deadline = Date.now() + watchMs;
    while (Date.now() < deadline) {
      await sleep(POLL_MS, signal).catch(() => {});
      if (signal?.aborted) return CANCELLED;
      const end = await this.#look();
      if (end) return end;
    }
    return (
      (await this.#lastLook()) ??
      outcome('timeout', said('Shazam did not name it in time — {reason}', { reason: HEADPHONES_ADVICE }))
    );
  }

  async #look(): Promise<BrowserShazamOutcome | null> {
    const light = await probe(this.#tabId, true);
    if (light.error) {
      if (this.#misses++ === 0)
        log.info(`shazam: the page did not answer a read (${light.error}) — still watching`);
      if (shazamTrackPath(light.reading.tabUrl)) this.#trackPageAt ??= Date.now();
      if (this.#trackPageAt === undefined) return null;
    }
    if (this.#trackPageAt !== undefined || shazamTrackPath(addressOf(light.reading)))
      return this.#readTrackPage(light.reading);
    return this.#readNotices(light.reading);
  }

  async #readTrackPage(light: UnknownRecord): Promise<BrowserShazamOutcome | null> {
    if (this.#trackPageAt === undefined) {
      this.#trackPageAt = Date.now();
      log.info('shazam: the tab moved to a track page — reading the answer');
      this.#options.onProgress?.(said('Shazam found it — reading the name…'));
    }
    const found = await readSong(this.#tabId, light);
    const waitedEnough = Date.now() - this.#trackPageAt >= HEAD_CATCH_UP_MS;
    return found && (found.exact || waitedEnough) ? matchedReading(found) : null;
  }

  async #readNotices({ notices, button }: UnknownRecord): Promise<BrowserShazamOutcome | null> {
    const notice = readShazamNotices(notices, button);
    if (notice && notice !== this.#lastNotice) {
      log.info(`shazam: the page says ${notice} — ${asStrings(notices).slice(0, 2).join(' | ')}`);
    }
    this.#lastNotice = notice;
    if (notice === 'mic-blocked')
      return outcome('mic-blocked', said('{site} could not use the microphone', { site: SITE }));
    if (notice !== 'no-match') return null;
    const advice = said('Shazam listened and did not recognise it — {reason}', { reason: HEADPHONES_ADVICE });
    return (await this.#lastLook()) ?? outcome('no-match', advice);
  }

  /** The answer may have come after the last reading, or in a tab of its own. */
  async #lastLook(): Promise<BrowserShazamOutcome | null> {
    const { reading } = await probe(this.#tabId, true);
    if (shazamTrackPath(addressOf(reading))) {
      const found = await readSong(this.#tabId, reading);
      if (found) return matchedReading(found);
    }
    const tabs = await openTabs();
    const other = tabs?.find(({ tabId, url }) => !this.#openBefore.has(tabId) && shazamTrackPath(url));
    if (!other) return null;
    const found = await readSong(other.tabId, { tabUrl: other.url });
    if (found) return matchedReading(found);
    const made = songFromTrackAddress(other.url);
    return made && matchedOutcome(made, false);
  }
}

function addressOf({ tabUrl, url }: UnknownRecord): unknown {
  return tabUrl || url;
}

async function probe(tabId: number, light = false): Promise<{ reading: UnknownRecord; error: string }> {
  const { ok, result, error } = await browserCommand(
    'shazam.probe',
    { tabId, ...(light && { light }) },
    light ? LIGHT_PROBE_MS : FULL_PROBE_MS,
  );
  const reading = asRecord(result);
  return { reading, error: asString(reading.error) || (ok ? '' : error || 'no reply') };
}

async function readSong(tabId: number, light: UnknownRecord): Promise<PageReading | null> {
  const { reading } = await probe(tabId);
  return bestSongFromProbe({ tabUrl: light.tabUrl, ...reading }) ?? bestSongFromProbe(light);
}

function whyNotStarted({ error }: CommandResult): BrowserShazamOutcome {
  return /unknown command/i.test(error ?? '')
    ? outcome(
        'old-extension',
        said(
          "the Dorvane helper in your browser is older than this app — reload it from the browser's extensions page to use Shazam",
        ),
      )
    : outcome('failed', said("Shazam's page did not respond — {fault}", { fault: error || NO_ANSWER }));
}

function refusalOf(started: CommandResult): BrowserShazamOutcome | null {
  const reason = asString(asRecord(started.result).reason);
  if (reason === 'needs-permission')
    return outcome(reason, said('{site} has not been allowed the microphone yet', { site: SITE }));
  if (reason === 'mic-denied') {
    return outcome(
      'mic-blocked',
      said('the browser is blocking the microphone for {site} — allow it from the lock icon on {site}', {
        site: SITE,
      }),
    );
  }
  if (started.ok && asRecord(started.result).clicked === true) return null;
  return reason === 'no-button'
    ? outcome(
        'no-button',
        said('{site} has changed and its listen button could not be found', { site: SITE }),
      )
    : outcome(
        'failed',
        said('Shazam could not be started — {fault}', { fault: started.error || reason || NO_ANSWER }),
      );
}

/** Never rejects. The tab is closed, whatever happens. */
export async function shazamInBrowser(options: BrowserShazamOptions = {}): Promise<BrowserShazamOutcome> {
  if (!isBrowserConnected())
    return outcome('no-browser', said('Chrome is not paired, so Shazam could not be asked'));
  const before = await openTabs();
  const home = `${outsideAddress('shazamSite')}/`;
  const { signal } = options;
  const { tabId, error } = await openBackgroundTab(home, { signal, timeoutMs: OPEN_MS, wait: true });
  if (tabId === undefined) {
    if (signal?.aborted) return CANCELLED;
    return outcome(
      'failed',
      said('could not open Shazam in Chrome — {fault}', { fault: error || said('no tab came back') }),
    );
  }
  const openBefore = new Set(before?.map((tab) => tab.tabId));
  try {
    return await new ShazamTabWatch(tabId, openBefore, options).run();
  } catch (failure) {
    return outcome('failed', said('Shazam failed — {fault}', { fault: errorMessage(failure) }));
  } finally {
    await browserCommand('tabs.close', { tabId }, TAB_COMMAND_MS);
  }
}
