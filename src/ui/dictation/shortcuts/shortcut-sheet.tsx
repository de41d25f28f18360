// The shortcut sheet: every key and spoken cue on one page, and the settings row that opens it.
import { useState } from 'react';
import {
  RIGHT_CLICK,
  shortcutSheet,
  type ShortcutSheetItem as SheetItem,
} from '../../../shared/hotkeys/shortcut-sheet.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import { Button } from '../../kit/controls/button.tsx';
import { usePlatformCapabilities } from '../../kit/data/use-platform-capabilities.ts';
import { useTakesSpoken } from '../../kit/data/use-takes-spoken.ts';
import { KeyCap, KeyChord } from '../../kit/keys/key-caps.tsx';
import { ArabicWording, useTranslate } from '../../kit/language/language-provider.tsx';
import { SettingsRow } from '../../kit/settings/settings-rows.tsx';
import { classNames } from '../../kit/styles/class-names.ts';
import { useWakeWordMissing } from '../wake/use-wake-word-missing.ts';
import { EGYPTIAN_SHEET } from './egyptian-sheet.ts';
import styles from './shortcuts.module.css';

/** The keys of one entry, or the words to say. */
function ShortcutSheetItem({ item: { spoken, hold, keys } }: { item: SheetItem }) {
  const t = useTranslate();
  if (spoken) {
    return (
      <span className={styles.spoken} dir="ltr">
        {t('“{words}”', { words: spoken })}
      </span>
    );
  }
  return (
    <>
      {hold && <span className={styles.hold}>{t('Hold')}</span>}
      <KeyChord>
        {keys.map((key) => (
          <span key={key} className={classNames(key === 'Caps Lock' && styles.withLight)}>
            <KeyCap>{key === RIGHT_CLICK ? t(key) : key}</KeyCap>
          </span>
        ))}
      </KeyChord>
    </>
  );
}

export function ShortcutSheetView({ settings, compact = false }: { settings: Settings; compact?: boolean }) {
  const t = useTranslate();
  const { os } = usePlatformCapabilities();
  const takesSpoken = useTakesSpoken(settings.agentOffWithoutHelper);
  const inForce = useWakeWordMissing() ? { ...settings, wakeWord: false } : settings;
  return (
    <div className={classNames(styles.sheet, compact && styles.compact)}>
      {shortcutSheet(inForce, os || undefined, takesSpoken).map((group) => (
        <section key={group.id} aria-label={t(group.title)}>
          <h3 className={styles.heading}>{t(group.title)}</h3>
          {group.id === 'agent' && !takesSpoken && (
            <p className={styles.line}>{t('Most spoken tasks wait until your browser is connected.')}</p>
          )}
          <ul className={styles.entries}>
            {group.items.map((item) => (
              <li key={item.id} className={styles.entry}>
                <div className={styles.keys}>
                  <ShortcutSheetItem item={item} />
                </div>
                <div className={styles.texts}>
                  <strong>{t(item.title)}</strong>
                  <span className={styles.line}>
                    {item.waits
                      ? t('Once your browser is connected: {line}', { line: t(item.line, item.values) })
                      : t(item.line, item.values)}
                  </span>
                </div>
              </li>
            ))}
          </ul>
        </section>
      ))}
    </div>
  );
}

export function ShortcutSheetRow({ settings }: { settings: Settings }) {
  const t = useTranslate();
  const [open, setOpen] = useState(false);
  return (
    <SettingsRow
      title="Your shortcuts"
      description="Every key Dorvane listens for, on one page, as it's set right now."
      control={
        <Button aria-expanded={open} onClick={() => setOpen(!open)}>
          {t(open ? 'Hide' : 'Show all')}
        </Button>
      }
    >
      {open && (
        <ArabicWording rows={EGYPTIAN_SHEET}>
          <ShortcutSheetView settings={settings} />
        </ArabicWording>
      )}
    </SettingsRow>
  );
}
