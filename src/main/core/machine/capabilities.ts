// What Dorvane can only do on some systems. Features ask here instead of testing the system themselves, so that
// the user and the agent hear about a missing one in one and the same sentence.
import { factsOf } from '../../../shared/agent/tool-facts.ts';
import { fillPlaceholders, type Said, said } from '../../../shared/language/said.ts';
import type { CapabilityId, CapabilityReportEntry } from '../../../shared/machine/facts.ts';
import { keyboardHook } from '../lifecycle/slots.ts';
import { osName, runningOs } from './os.ts';

interface Capability {
  id: CapabilityId;
  label: string;
  platforms: readonly string[];
  /** The subject of the sentence that says it is missing, where the label will not do. */
  what?: string;
  /** What still works. */
  instead?: string;
  plural?: boolean;
  /** Says what else is wrong where the system itself has it. */
  trouble?: () => Said | null;
}

const WINDOWS = ['win32'];
const EVERYWHERE = ['win32', 'linux', 'darwin'];

const CAPABILITIES: readonly Capability[] = [
  {
    id: 'shortcuts',
    label: 'Keys that work in every program',
    platforms: EVERYWHERE,
    trouble: () =>
      keyboardHook.current?.isImpossible()
        ? said('Dorvane runs without a display here, so no keys reach it.')
        : null,
  },
  {
    id: 'ui-automation',
    label: 'Reading and pressing the controls inside desktop apps',
    platforms: WINDOWS,
    instead: 'the agent works in the browser and with the pointer instead',
  },
  {
    id: 'app-control',
    label: 'Opening, switching to and closing apps by name',
    platforms: WINDOWS,
    instead: 'web addresses and files still open',
  },
  {
    id: 'keyboard-injection',
    label: 'Typing and pressing keys outside the browser',
    platforms: WINDOWS,
    instead: 'typing inside web pages still works',
  },
  { id: 'media-session', label: 'Pausing and controlling what is playing', platforms: WINDOWS },
  {
    id: 'virtual-desktops',
    label: "A desktop of the agent's own",
    platforms: WINDOWS,
    instead: 'it works on the one in front of you',
  },
  {
    id: 'caps-lock-undo',
    label: 'Switching capitals back off after Caps Lock is used as the agent key',
    platforms: WINDOWS,
    instead: 'press Caps Lock once more afterwards, or use the “Agent” shortcut',
  },
  {
    id: 'notification-listener',
    label: 'Waking a job when another app shows a notification',
    platforms: WINDOWS,
  },
  {
    id: 'focus-context',
    label: 'Knowing which app you are dictating into',
    platforms: WINDOWS,
    instead: 'dictation still works everywhere, in one style',
  },
  { id: 'right-click-fix', label: 'Fix on right-click', platforms: WINDOWS },
  {
    id: 'browser-choice',
    label: 'Choosing the browser links open in',
    platforms: WINDOWS,
    instead: 'links open in your default browser',
  },
  {
    id: 'silent-update',
    label: 'Updates that install themselves',
    platforms: WINDOWS,
    what: 'Installing updates by itself',
    instead: 'Dorvane tells you when a new version is out and opens the download',
  },
  {
    id: 'share-hiding',
    label: 'Keeping the live transcript out of screen shares',
    platforms: WINDOWS,
    instead: 'close it before you share your screen',
  },
];

/** An unknown id is never missing, so that a slip cannot block a feature. */
function missingCapability(id: string, os: string): Capability | undefined {
  const capability = CAPABILITIES.find((known) => known.id === id);
  return capability?.platforms.includes(os) && !capability.trouble?.() ? undefined : capability;
}

export function capabilityOn(id: CapabilityId, os = runningOs()): boolean {
  return !missingCapability(id, os);
}

/** Explains a missing capability; null where it exists. */
export function saidNotHere(id: CapabilityId, os = runningOs()): Said | null {
  const missing = missingCapability(id, os);
  if (!missing) return null;
  const trouble = missing.trouble?.();
  if (trouble) return trouble;
  const { label, what = label, plural, instead } = missing;
  const verb = plural ? 'are' : 'is';
  return said(`${what} ${verb} not on {os} yet${instead ? `; ${instead}` : ''}.`, { os: osName(os) });
}

export function notHere(id: CapabilityId, os = runningOs()): string | null {
  const sentence = saidNotHere(id, os);
  return sentence && fillPlaceholders(sentence);
}

export function capabilityReport(os = runningOs()): CapabilityReportEntry[] {
  return CAPABILITIES.map(({ id, label }) => ({
    id,
    label,
    available: capabilityOn(id, os),
    reason: saidNotHere(id, os),
  }));
}

/** Why a tool cannot run here, for the person; null when it can. */
export function toolMissing(toolName: string, os = runningOs()): string | null {
  const needed = factsOf(toolName)?.needs;
  return needed ? notHere(needed, os) : null;
}

/** The refusal that the model gets for such a tool. */
export function toolUnavailable(toolName: string, os = runningOs()): string | null {
  const reason = toolMissing(toolName, os);
  if (!reason) return null;
  return `FAILED: [NOT_ON_THIS_SYSTEM] ${toolName} cannot run here. ${reason} Do not retry it; take another route or tell the user.`;
}
