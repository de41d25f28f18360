// The settings record on a page, and how a page changes it.
import { createContext, use, useCallback, useState } from 'react';
import { ipcErrorText } from '../../../shared/bridge/ipc-error-text.ts';
import type { Settings, SettingsPatch } from '../../../shared/settings/settings.ts';
import { dorvane } from '../bridge.ts';
import { UNEXPLAINED } from './use-action.ts';
import { useBridgeData } from './use-bridge-data.ts';

export interface SettingsAccess {
  settings: Settings;
  /** Resolves with the new record. A failure reaches the caller and leaves the record as it was. */
  updateSettings: (patch: SettingsPatch) => Promise<Settings>;
  /** For a control that shows the stored value: after a failure it simply goes on showing it. */
  saveSettings: (patch: SettingsPatch) => void;
  /** Why the last such change was not saved. In English: show it through `t`. */
  unsaved?: string;
}

export const SettingsContext = createContext<SettingsAccess | null>(null);

/** The main window's record, for anything inside that window. */
export function useSettings(): SettingsAccess {
  const access = use(SettingsContext);
  if (!access) throw new Error('useSettings is for the main window. A small window uses useLiveSettings.');
  return access;
}

/** A copy of the record of its own, undefined until the first answer, that follows every change it is told of. */
export function useLiveSettings({ onFocus = false } = {}) {
  const { data, error, reload, set } = useBridgeData(() => dorvane.settings.get(), {
    follow: dorvane.settings.onChanged,
    onFocus,
  });

  const [unsaved, setUnsaved] = useState<string>();

  const updateSettings = useCallback(
    async (patch: SettingsPatch) => {
      const stored = await dorvane.settings.set(patch);
      set(stored);
      setUnsaved(undefined);
      return stored;
    },
    [set],
  );

  const forgetUnsaved = useCallback(() => setUnsaved(undefined), []);

  const saveSettings = useCallback(
    (patch: SettingsPatch) => {
      updateSettings(patch).catch((failure: unknown) => {
        console.warn('[settings] could not save:', failure);
        setUnsaved(ipcErrorText(failure, UNEXPLAINED));
      });
    },
    [updateSettings],
  );

  return {
    settings: data,
    failed: !data && error !== undefined,
    reload,
    updateSettings,
    saveSettings,
    unsaved,
    forgetUnsaved,
  };
}
