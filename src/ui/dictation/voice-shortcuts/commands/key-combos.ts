// Records a key press as a step's combination.

type KeyPress = Pick<KeyboardEvent, 'code' | 'ctrlKey' | 'shiftKey' | 'altKey' | 'metaKey'>;

/** By physical key, so that a step is the same under an Arabic layout. */
const keyCodeNames = new Map(
  Object.entries({
    Enter: 'enter',
    NumpadEnter: 'enter',
    Tab: 'tab',
    Escape: 'escape',
    Space: 'space',
    Backspace: 'backspace',
    Delete: 'delete',
    Insert: 'insert',
    ArrowLeft: 'left',
    ArrowRight: 'right',
    ArrowUp: 'up',
    ArrowDown: 'down',
    Home: 'home',
    End: 'end',
    PageUp: 'pageup',
    PageDown: 'pagedown',
    Comma: 'comma',
    Period: 'period',
    Slash: 'slash',
    Semicolon: 'semicolon',
    Equal: 'equals',
    Minus: 'minus',
    Backquote: 'grave',
    Backslash: 'backslash',
    BracketLeft: 'bracketleft',
    BracketRight: 'bracketright',
    Quote: 'quote',
  }),
);
const SELF_NAMED = /^(?:Key([A-Z])|Digit(\d)|(F\d{1,2}))$/;

/** Null for a key that a step cannot press, such as a modifier by itself. */
export function comboFromKeyEvent({ code, ctrlKey, shiftKey, altKey, metaKey }: KeyPress): string | null {
  const key = SELF_NAMED.test(code)
    ? code.replace(SELF_NAMED, '$1$2$3').toLowerCase()
    : keyCodeNames.get(code);
  if (!key) return null;
  return [ctrlKey && 'ctrl', shiftKey && 'shift', altKey && 'alt', metaKey && 'win', key]
    .filter(Boolean)
    .join('+');
}
