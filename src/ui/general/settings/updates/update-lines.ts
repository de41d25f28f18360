// The Updates pane's composed lines. They are shown in English in every language.
import { HOUR_MS, MINUTE_MS } from '../../../../shared/basics/time.ts';
import { displayVersion } from '../../../../shared/settings/version-labels.ts';
import { wholeMegabytes } from '../../../../shared/text/file-size.ts';
import type { UpdateOffer, UpdateStage } from '../../../../shared/updates/update-state.ts';

export const NEWEST_BUILD = 'This is the newest build in your feed.';

export function offerValues({ version, size, releasedAt }: UpdateOffer) {
  const built = new Date(releasedAt);
  return {
    version: displayVersion(version),
    size: `${wholeMegabytes(size)} MB`,
    date: Number.isNaN(built.getTime())
      ? '—'
      : built.toLocaleDateString('en-GB', { day: 'numeric', month: 'long' }),
  };
}

function checkedWhen(lastCheckedAt: number | null, now: number): string {
  if (lastCheckedAt === null) return 'never';
  const age = now - lastCheckedAt;
  if (age < MINUTE_MS) return 'just now';
  return age < HOUR_MS ? `${Math.round(age / MINUTE_MS)} min ago` : `${Math.round(age / HOUR_MS)} h ago`;
}

export function lastCheckedLine(lastCheckedAt: number | null, now = Date.now()): string {
  return `Last checked ${checkedWhen(lastCheckedAt, now)}. New versions install on their own when Dorvane starts, or while you are away and nothing is running.`;
}

export function installLabel(stage: UpdateStage, busy: boolean): string {
  if (stage === 'installing') return 'Installing…';
  if (stage === 'downloading' || busy) return 'Downloading…';
  return stage === 'ready' ? 'Install now' : 'Download and install';
}
