// Which tip fits a user, and its texts with their own keys in them.
import type { UiLanguage } from '../../settings/settings.ts';
import { readableChord } from '../../hotkeys/chord.ts';
import { TIP_HOTKEYS, TIPS, type Tip, type TipHotkey } from './catalogue.ts';

const LEFT_TO_RIGHT_ISOLATE = '\u2066';
const POP_ISOLATE = '\u2069';

/** An empty binding is a key that is switched off. */
export type HotkeyMap = Partial<Record<TipHotkey, string>>;

export interface TipText {
  title: string;
  body: string;
  action: string;
}

export function hotkeyMapOf(
  settings: Partial<Record<TipHotkey | 'agentHotkey' | 'agentOffWithoutHelper', unknown>>,
): HotkeyMap {
  const map: HotkeyMap = {};
  for (const name of TIP_HOTKEYS) {
    const binding = settings[name];
    if (typeof binding === 'string') map[name] = binding;
  }
  if (!map.agentHotkeyAlt && typeof settings.agentHotkey === 'string')
    map.agentHotkeyAlt = settings.agentHotkey;
  // The agent takes no spoken task yet.
  if (settings.agentOffWithoutHelper === true) map.agentHotkeyAlt = '';
  return map;
}

function isOutgrown(tip: Tip, used: ReadonlySet<string>): boolean {
  return tip.skipIf?.some((feature) => used.has(feature)) ?? false;
}

export function fittingTips(used: ReadonlySet<string>, hotkeys: HotkeyMap = {}): Tip[] {
  return TIPS.filter((tip) => {
    const isReady = tip.needs?.every((feature) => used.has(feature)) ?? true;
    const isKeyOff = tip.key !== undefined && hotkeys[tip.key] === '';
    return isReady && !isKeyOff && !isOutgrown(tip, used);
  });
}

export function pickTip(
  used: ReadonlySet<string>,
  seen: ReadonlySet<string>,
  hotkeys: HotkeyMap = {},
): Tip | null {
  return fittingTips(used, hotkeys).find(({ id }) => !seen.has(id)) ?? null;
}

export function tipById(id: unknown): Tip | null {
  return TIPS.find((tip) => tip.id === id) ?? null;
}

export function tipText(tip: Tip, language: UiLanguage, hotkeys: HotkeyMap = {}): TipText {
  const combo = readableChord((tip.key && hotkeys[tip.key]) ?? '');
  const keys = language === 'ar' ? LEFT_TO_RIGHT_ISOLATE + combo + POP_ISOLATE : combo;
  return {
    title: tip.title[language],
    body: tip.body[language].replace('{key}', () => keys),
    action: tip.action[language],
  };
}
