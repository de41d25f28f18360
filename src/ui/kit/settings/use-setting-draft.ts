// What a control shows while the user is at it. A value that is stored at each movement comes back from the record a
// moment later, over what has been done since.
import { useState } from 'react';
import type { Settings } from '../../../shared/settings/settings.ts';
import { useSettings } from '../data/use-settings.ts';

interface Draft<Value> {
  value: Value;
  /** The record at the moment when the control was left. The next one has the value as it was stored. */
  leftOver?: Settings;
}

export function useSettingDraft<Value>(stored: Value) {
  const { settings } = useSettings();
  const [draft, setDraft] = useState<Draft<Value>>();
  const isShown = draft && (!draft.leftOver || draft.leftOver === settings);
  return {
    shown: isShown ? draft.value : stored,
    hold: (value: Value) => setDraft({ value }),
    drop: () => setDraft(undefined),
    release: () => draft && !draft.leftOver && setDraft({ ...draft, leftOver: settings }),
  };
}
