// What the Windows helper tells of the window in front.
import type { FocusContext } from '../../../src/shared/focus/focus-context.ts';

export function focusIn(process: string, fields: Partial<FocusContext> = {}): FocusContext {
  return {
    process,
    exePath: '',
    title: '',
    windowClass: '',
    fieldName: '',
    controlType: '',
    isPassword: false,
    singleLine: false,
    anchor: null,
    cursor: { x: 0, y: 0 },
    window: { x: 0, y: 0, w: 0, h: 0 },
    kind: 'unknown',
    ...fields,
  };
}
