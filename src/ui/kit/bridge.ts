// The page's only road to the main process. The host publishes it before any of the page's scripts run.
import type { PageBridge } from '../../shared/bridge/contract.ts';

export const dorvane: PageBridge = Reflect.get(globalThis, 'dorvane');
