// Bridge handlers of text delivery.
import { platform } from '../../../platform/current.ts';
import { asString } from '../../../shared/basics/records.ts';
import { capabilityOn } from '../../core/machine/capabilities.ts';
import { handle } from '../../core/bridge/handle.ts';

export function registerDeliveryHandlers(): void {
  handle('clipboard:write', async (text) => {
    if (!asString(text)) return false;
    await platform().clipboard.writeText(text);
    // Without a display this is a clipboard of the program's own, and the page has to use that of its browser.
    return capabilityOn('shortcuts');
  });
}
