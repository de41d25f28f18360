// Introduces the program to the desktop that it runs on.
import { platform } from '../../../platform/current.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { directionOf } from '../../../shared/language/interface-text.ts';
import { uiLanguageOf } from '../../../shared/settings/settings.ts';
import { logger } from '../../core/log/logger.ts';
import {
  isStorePackage,
  protocolRoute,
  setsOwnAppUserModelId,
  STORE_PROTOCOL,
} from '../../core/machine/store-package.ts';
import { outsideAddress } from '../../core/net/addresses.ts';
import { getSettings } from '../../core/store/settings.ts';

const log = logger('net');

/** The installer gives its shortcuts the same one, or Windows would show no notifications. */
const APP_ID = 'com.dorvane.desktop';

export function claimIdentity(): void {
  const { app } = platform();
  if (setsOwnAppUserModelId()) app.setAppId?.(APP_ID);
  if (protocolRoute(app.os, isStorePackage(), app.isPackaged) === 'registry')
    app.registerUrlScheme?.(STORE_PROTOCOL);
}

export function placeNotices(): void {
  platform().notifications.followDirection(() => directionOf(uiLanguageOf(getSettings())));
}

export function preferSecureDns(): void {
  const { network } = platform();
  if (!network.useSecureDns) return;
  try {
    network.useSecureDns([outsideAddress('dnsCloudflare')]);
    log.info("secure DNS is set for the pages, with the system's resolver as the fallback");
  } catch (error) {
    log.warn(`could not set secure DNS: ${errorMessage(error)}`);
  }
}
