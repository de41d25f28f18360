// The Updates pane's composed lines.
import { agoLabel } from '../../../../shared/agent/views/session-labels.ts';
import { said } from '../../../../shared/language/said.ts';
import { displayVersion } from '../../../../shared/settings/version-labels.ts';
import { wholeMegabytes } from '../../../../shared/text/file-size.ts';
import type { UpdateOffer, UpdateStage } from '../../../../shared/updates/update-state.ts';
import { localeFor } from '../../../../shared/language/local-times.ts';
import { phrase, type Translate } from '../../../kit/language/phrase.ts';

export function offerValues({ version, size, releasedAt }: UpdateOffer, language: string) {
  const built = new Date(releasedAt);
  return {
    version: displayVersion(version),
    size: said('{n} MB', { n: wholeMegabytes(size) }),
    date: Number.isNaN(built.getTime())
      ? '—'
      : built.toLocaleDateString(localeFor(language, 'en-GB'), { day: 'numeric', month: 'long' }),
  };
}

export function lastCheckedLine(lastCheckedAt: number | null, t: Translate, now: number): string {
  return t('Last checked {when}.', {
    when: lastCheckedAt === null ? t('never') : agoLabel(lastCheckedAt, now),
  });
}

export function installLabel(stage: UpdateStage, busy: boolean): string {
  if (stage === 'installing') return phrase('Installing…');
  if (stage === 'downloading' || busy) return phrase('Downloading…');
  return stage === 'ready' ? phrase('Install now') : phrase('Download and install');
}
