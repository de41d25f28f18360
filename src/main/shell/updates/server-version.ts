// Listens to what the server says of versions: that it needs a newer program, or that it is too old for this one.
import { platform } from '../../../platform/current.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { logger } from '../../core/log/logger.ts';
import { apiOrigin } from '../../core/net/addresses.ts';
import { installApiVersionHeader } from '../../core/net/version-header.ts';
import {
  onMinimumAppVersion,
  onServerBehind,
  SERVER_BEHIND_STATUS,
} from '../../core/routes/server-status.ts';
import { emit } from '../../core/telemetry/events.ts';
import { checkForUpdateNow, noteAppMinimum } from './watch.ts';

const REPORTED_CHARS = 500;

function reportServerBehind(newKeys: string[], allKeys: string[]): void {
  logger('version').warn(
    `${SERVER_BEHIND_STATUS} It has no ${newKeys.join(', ')} (${allKeys.length} missing in all)`,
  );
  emit('error', {
    where: 'server',
    code: 'server_outdated',
    message: `${SERVER_BEHIND_STATUS} Missing: ${allKeys.join(', ')}`.slice(0, REPORTED_CHARS),
    appVersion: platform().app.version,
  });
}

export function followServerVersion(): Unsubscribe[] {
  return [
    installApiVersionHeader(apiOrigin, platform().app.version, (minimum) =>
      minimum ? noteAppMinimum(minimum) : void checkForUpdateNow(),
    ),
    onMinimumAppVersion(noteAppMinimum),
    onServerBehind(reportServerBehind),
  ];
}
