// Which keys of Windows' registry a line may show. Programs, and Windows itself, leave passwords in others.

/** PowerShell's whole name for where the keys are. */
const PROVIDER = /^(?:microsoft\.powershell\.core\\)?registry::/i;
/** A key, written for PowerShell or for `reg`. */
const KEY = /^(?:hk(?:lm|cu|u|cr|cc)|hkey_\w+)(?::|\\|$)/i;

/** How Windows looks and what is installed, with all that lies below. */
const SHOWN =
  /^(?:hk(?:cu|lm)\\software\\microsoft\\windows\\currentversion|hkcu\\control panel|hkcr)(?:\\|$)/;
/** And these, without what lies below. */
const SHOWN_ALONE = /^hk(?:cu|lm)(?:\\software(?:\\microsoft(?:\\windows nt\\currentversion)?)?)?$/;

export function isRegistryKey(text: string): boolean {
  return KEY.test(text.replace(PROVIDER, ''));
}

/** `deep`: also what is in the keys below. */
export function mayShowKey(text: string, deep: boolean): boolean {
  const key = text
    .replace(PROVIDER, '')
    .toLowerCase()
    .replace(/^hkey_local_machine/, 'hklm')
    .replace(/^hkey_current_user/, 'hkcu')
    .replace(/^hkey_classes_root/, 'hkcr')
    .split(/[:\\/]+/)
    .filter((part) => part && part !== 'wow6432node');
  // ".." leads on from where it seems to go.
  return (
    !key.some((part) => /^\.+$/.test(part)) &&
    (SHOWN.test(key.join('\\')) || (!deep && SHOWN_ALONE.test(key.join('\\'))))
  );
}
