// The marks on the screen while the agent works on it.
import { handleWithCaller } from '../../core/bridge/handle.ts';
import { overlayStateFor } from './windows.ts';

export { startOverlayBridge, stopOverlayBridge } from './bridge.ts';

export function registerOverlay(): void {
  // The page's view mounts after the page has loaded, and so can miss the first push.
  handleWithCaller('overlay:state', (caller) => overlayStateFor(caller));
}
