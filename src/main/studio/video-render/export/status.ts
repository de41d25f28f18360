// An export's status, and telling it to whoever follows.
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { asSaid, joined, said, type Said } from '../../../../shared/language/said.ts';
import type { ExportStats, ExportStatus } from './request.ts';

const QUIET_MS = 250;

/** What a run is told, so that it does not take up again what somebody has just ended. */
export const EXPORT_STOPPED = 'The export was stopped. Begin it again only if the user asks.';

/** A status with how far the export is: "Drawing the frames · 40%". */
export function withPercent({ message, progress }: Pick<ExportStatus, 'message' | 'progress'>): Said {
  return joined([asSaid(message), `${Math.floor(progress * 100)}%`], ' · ');
}

/** What a saved video has to do without, in sentences; mostly nothing. */
export function lackOf({ stats }: { stats?: ExportStats }): Said | undefined {
  if (!stats) return undefined;
  const { lostTracks, sourceErrors, missingFonts } = stats;
  const reasons = [...new Set(sourceErrors.map((reason) => asString(asRecord(reason).error)))].join('; ');
  const lacks = [
    lostTracks > 0 && said('The music file could not be read, so the video has no music.'),
    reasons !== '' && said('Its scenes are not whole: {reasons}.', { reasons }),
    missingFonts.length > 0 && said('Some words stand in another typeface, since theirs did not load.'),
  ].filter((lack) => lack !== false);
  return lacks.length > 0 ? joined(lacks) : undefined;
}

const ENDS: readonly ExportStatus['state'][] = ['done', 'failed', 'cancelled'];

export class StatusReporter {
  readonly status: ExportStatus;
  readonly #listener: ((status: ExportStatus) => void) | undefined;
  #toldAt = -Infinity;

  constructor(status: ExportStatus, listener?: (status: ExportStatus) => void) {
    this.status = status;
    this.#listener = listener;
  }

  /** A new step, which is always told. */
  tell(change: Partial<ExportStatus>): void {
    this.#update(change);
    this.#toldAt = performance.now();
    try {
      this.#listener?.({ ...this.status });
    } catch {
      // A listener's fault is no reason to lose the video.
    }
  }

  /** Progress, which is told now and then. */
  progress(change: Partial<ExportStatus>): void {
    // A frame may still be under way when the export has failed.
    if (ENDS.includes(this.status.state)) return;
    if (performance.now() - this.#toldAt >= QUIET_MS) this.tell(change);
    else this.#update(change);
  }

  #update(change: Partial<ExportStatus>): void {
    Object.assign(this.status, change, { updatedAt: Date.now() });
  }
}
