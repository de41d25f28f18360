// The keyboard language picker: its rows, and what each key does.
import { DICTATION_LANGUAGES, isDictationLanguage, type LanguageCode } from './languages.ts';
import type { LanguagePin, PinScope } from './pin.ts';

export type PickerValue = LanguageCode | 'auto';

export interface PickerInfo {
  enabled: LanguageCode[];
  pin: LanguagePin | null;
  uiLanguage: 'en' | 'ar';
  hotkey: string;
}

interface PickerOption {
  value: PickerValue;
  /** "auto", or one of the user's own languages. */
  yours: boolean;
}

export interface PickerState {
  options: PickerOption[];
  /** The highlighted option. */
  index: number;
  /** The scope that the next choice will carry. */
  scope: PinScope;
}

export interface PickerStep {
  /** The same object when the key changed nothing. */
  state: PickerState;
  result?: { kind: 'cancel' } | { kind: 'choose'; value: PickerValue; scope: PinScope };
}

export function enabledOrEnglish(enabled: readonly string[]): LanguageCode[] {
  const known = enabled.filter(isDictationLanguage);
  return known.length > 0 ? known : ['en'];
}

function pickerOptions(enabled: readonly string[]): PickerOption[] {
  const own = new Set<PickerValue>(['auto', ...enabled.filter(isDictationLanguage)]);
  const all = new Set([...own, ...DICTATION_LANGUAGES.map(({ code }) => code)]);
  return Array.from(all, (value) => ({ value, yours: own.has(value) }));
}

export function openPanel(enabled: readonly string[], pin: LanguagePin | null): PickerState {
  const options = pickerOptions(enabled);
  const inUse = options.findIndex(({ value }) => value === (pin?.code ?? 'auto'));
  return { options, index: Math.max(0, inUse), scope: pin?.scope ?? 'sticky' };
}

export function toggleScope(state: PickerState): PickerState {
  return { ...state, scope: state.scope === 'once' ? 'sticky' : 'once' };
}

function choose(state: PickerState, index: number): PickerStep {
  const option = state.options[index];
  if (!option) return { state };
  return {
    state: index === state.index ? state : { ...state, index },
    result: { kind: 'choose', value: option.value, scope: state.scope },
  };
}

export function panelKey(state: PickerState, key: string): PickerStep {
  if (key === 'Escape') return { state, result: { kind: 'cancel' } };
  const count = state.options.length;
  if (count === 0) return { state };
  const highlight = (index: number) => ({ state: { ...state, index: (index + count) % count } });
  switch (key) {
    case 'ArrowDown':
      return highlight(state.index + 1);
    case 'ArrowUp':
      return highlight(state.index - 1);
    case 'Home':
      return highlight(0);
    case 'End':
      return highlight(count - 1);
    case 'Tab':
      return { state: toggleScope(state) };
    case 'Enter':
    case ' ':
      return choose(state, state.index);
    default:
      return /^[1-9]$/.test(key) ? choose(state, Number(key) - 1) : { state };
  }
}
