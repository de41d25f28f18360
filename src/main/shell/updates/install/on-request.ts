// Installing on the user's click. No policy is asked: a folder's build, or one that failed twice, installs too.
import { platform } from '../../../../platform/current.ts';
import { joined, said, type Said } from '../../../../shared/language/said.ts';
import { wholeMegabytes } from '../../../../shared/text/file-size.ts';
import type { UpdateOffer, UpdateOutcome } from '../../../../shared/updates/update-state.ts';
import { logger } from '../../../core/log/logger.ts';
import { capabilityOn, saidNotHere } from '../../../core/machine/capabilities.ts';
import { isLinux } from '../../../core/machine/os.ts';
import { releasePlatform } from '../../../core/machine/release-channel.ts';
import { isStorePackage } from '../../../core/machine/store-package.ts';
import { siteOrigin } from '../../../core/net/addresses.ts';
import { SECURE_ADDRESS } from '../feed.ts';
import { isStaged } from '../installers.ts';
import { stageUpdate } from '../staging.ts';
import { findUpdate } from '../state.ts';
import { checkForUpdateNow } from '../watch.ts';
import { handOver } from './hand-over.ts';

const PAGE_IS_OPEN = said('The download page is open in your browser.');

function pending(explanation: Said): UpdateOutcome {
  return { ok: false, pending: true, message: explanation };
}

/** Answers with `explanation` once the address has really opened. */
async function sendUserTo(url: string, explanation: Said): Promise<UpdateOutcome> {
  try {
    await platform().shell.openExternal(url);
    return pending(explanation);
  } catch (error) {
    logger('update').warn('could not open the download:', error);
    return { ok: false, message: said('Dorvane could not open {url}', { url }) };
  }
}

export async function installUpdate(offer: UpdateOffer): Promise<UpdateOutcome> {
  if (isStorePackage()) return pending(said('Dorvane updates through the Microsoft Store.'));
  const whyNotHere = saidNotHere('silent-update');
  if (whyNotHere) {
    const { url = '' } = offer;
    return SECURE_ADDRESS.test(url)
      ? sendUserTo(url, joined([whyNotHere, PAGE_IS_OPEN]))
      : pending(whyNotHere);
  }
  if (isStaged(offer)) return handOver(offer.version, 'manual');
  void stageUpdate(offer);
  return pending(
    said(
      'Still downloading {version} ({size}). The button comes back on its own — nothing is wrong, and you can carry on working.',
      { version: offer.version, size: said('{n} MB', { n: wholeMegabytes(offer.size) }) },
    ),
  );
}

/** Without a product id, which a Store listing has to supply, the Store's own list of updates serves. */
function storePage(): string {
  const productId = process.env.DORVANE_STORE_PRODUCT_ID;
  return productId
    ? `ms-windows-store://pdp/?ProductId=${encodeURIComponent(productId)}`
    : 'ms-windows-store://downloadsandupdates';
}

function downloadPage(): string {
  return `${siteOrigin()}/download?${isLinux() ? `platform=${releasePlatform()}` : 'direct=1'}`;
}

/** For the pages' update buttons, which must lead somewhere even when no offer is known. */
export async function updateNow(): Promise<UpdateOutcome> {
  if (isStorePackage())
    return sendUserTo(storePage(), said('Dorvane updates through the Microsoft Store. The Store is open.'));
  void checkForUpdateNow();
  const offer = findUpdate();
  return offer && capabilityOn('silent-update')
    ? installUpdate(offer)
    : sendUserTo(downloadPage(), PAGE_IS_OPEN);
}
