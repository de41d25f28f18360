// The rows that a Settings pane has by the records of its settings.
import type { ReactNode } from 'react';
import { asNumber, toText } from '../../../shared/basics/records.ts';
import { patchOf, recordOf, rowsOf, type RecordedKey } from '../../../shared/settings/records.ts';
import { shownAmount, type SettingValue } from '../../../shared/settings/setting.ts';
import type { SettingsPane } from '../../../shared/settings/panes.ts';
import { usePlatformCapabilities } from '../data/use-platform-capabilities.ts';
import { useSettings } from '../data/use-settings.ts';
import { useTranslate } from '../language/language-provider.tsx';
import { SettingsSlider } from './settings-fields.tsx';
import { ChoiceRow, MoreSettingsFold, SettingsInfoRow, SettingsRow, ToggleRow } from './settings-rows.tsx';

interface SettingRowProps {
  of: RecordedKey;
  /** In place of the record's detail, where it depends on more than the setting. */
  detail?: string | undefined;
}

/** The setting's control, or the reason why this system cannot have it. */
export function SettingRow({ of: key, detail }: SettingRowProps) {
  const { settings, saveSettings } = useSettings();
  const t = useTranslate();
  const { missing } = usePlatformCapabilities();
  const record = recordOf(key);
  const texts = { title: record.label, description: detail ?? record.detail };
  const reason = record.needs && missing(record.needs);
  if (reason) return <SettingsInfoRow {...texts} description={reason} />;

  const value = settings[key];
  const save = (chosen: SettingValue) => saveSettings(patchOf(key, chosen));
  if (record.kind === 'switch') return <ToggleRow {...texts} enabled={value === true} onChange={save} />;
  if (record.kind === 'choice')
    return <ChoiceRow {...texts} value={toText(value)} options={record.options} onChange={save} />;

  const { min, max, step } = record;
  const number = asNumber(value, record.starts);
  const shown = shownAmount(number, record);
  return (
    <SettingsRow {...texts} control={<strong dir="ltr">{shown}</strong>}>
      <SettingsSlider
        label={t(record.label)}
        aria-valuetext={shown}
        {...{ min, max, step }}
        value={number}
        onChange={save}
      />
    </SettingsRow>
  );
}

interface PaneRowsProps {
  pane: SettingsPane['key'];
  /** After the rows that always show. */
  children?: ReactNode;
  /** After the rows behind "More settings". */
  more?: ReactNode;
}

/** The rows of a pane's records, in their order, among what the pane adds by hand. */
export function PaneRows({ pane, children, more }: PaneRowsProps) {
  const rows = (place: 'shown' | 'folded') =>
    rowsOf(pane, place).map((key) => <SettingRow key={key} of={key} />);
  const folded = rows('folded');
  return (
    <>
      {rows('shown')}
      {children}
      {(folded.length > 0 || more) && (
        <MoreSettingsFold>
          {folded}
          {more}
        </MoreSettingsFold>
      )}
    </>
  );
}
