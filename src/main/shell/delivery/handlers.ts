// Bridge handlers of text delivery.
import { platform } from '../../../platform/current.ts';
import { asString } from '../../../shared/basics/records.ts';
import { handle } from '../../core/bridge/handle.ts';

export function registerDeliveryHandlers(): void {
  handle('clipboard:write', async (text) => {
    if (!asString(text)) return false;
    await platform().clipboard.writeText(text);
    return true;
  });
}
