// Whether a chat app is worked in its desktop version or on the web, and how that is told.
import { outsideAddress } from '../../../core/net/addresses.ts';

export interface ChatRouteState {
  app: string;
  isWindows: boolean;
  /** A window of the desktop app is open. */
  running: boolean;
  installed: boolean;
  /** Shows the web version already. */
  webTab: { tabId: number; url: string } | null;
  /** The browser helper answers. */
  chromeConnected: boolean;
}

const WEB_HOMES = [
  ['whatsapp', 'whatsappSite'],
  ['messenger', 'messengerSite'],
  ['facebook', 'facebookSite'],
  ['instagram', 'instagramSite'],
] as const;

/** "Facebook Messenger" has the home of Messenger. */
export function webHomeFor(app: string): string | null {
  const row = WEB_HOMES.find(([key]) => app.toLowerCase().includes(key));
  return row ? outsideAddress(row[1]) : null;
}

function chooseRoute({ app, isWindows, running, installed }: ChatRouteState): {
  use: 'desktop' | 'web';
  why: string;
} {
  if (!isWindows) return { use: 'web', why: `this system has no ${app} desktop app; use the web` };
  if (running) return { use: 'desktop', why: `${app} for Windows is open` };
  return {
    use: 'web',
    why: installed
      ? `${app} for Windows is installed but not running, so the web app in Chrome is used (open the desktop app only if the user asks for it)`
      : `${app} for Windows is not installed`,
  };
}

function desktopState({ isWindows, running, installed }: ChatRouteState): string {
  if (!isWindows) return 'not available on this system';
  if (running) return 'running';
  return installed ? 'installed, not running' : 'not installed';
}

function webState({ webTab, chromeConnected }: ChatRouteState): string {
  if (webTab) return `a tab is open (tabId ${webTab.tabId}, ${webTab.url})`;
  return chromeConnected ? 'no tab open' : 'Chrome is not connected';
}

function nextStep({ app, webTab }: ChatRouteState, use: 'desktop' | 'web'): string {
  if (use === 'desktop')
    return `app.chat {"app":"${app}","action":"list"} (or "open" with a name). Say in your answer that you used the ${app} desktop app.`;
  const open = webTab ? `tabs.activate ${webTab.tabId}` : `tabs.open ${webHomeFor(app) ?? 'the web app'}`;
  return `${open}, then page.chat {"action":"list"}. Say in your answer that you used ${app} on the web.`;
}

export function renderRoute(state: ChatRouteState): string {
  const { use, why } = chooseRoute(state);
  return [
    `${state.app} for Windows: ${desktopState(state)}`,
    `${state.app} on the web: ${webState(state)}`,
    `USE: the ${use} app — ${why}.`,
    `Next: ${nextStep(state, use)}`,
  ].join('\n');
}
