// The dictation bar's size and colours.
import { SETTING_RECORDS } from '../../../../shared/settings/records.ts';
import type { BarTheme } from '../../../../shared/settings/settings.ts';
import { BarSample } from '../../../dictation/bar/bar-sample.tsx';
import { BAR_WIDTHS } from '../../../dictation/bar/state/bar-view.ts';
import { barSkinVars } from '../../../dictation/bar/skins.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import { Percentage } from '../pane-parts.tsx';
import styles from './appearance.module.css';
import { ScaleSlider, StandardSizeButton, type ScaleProps } from './scale-slider.tsx';

const BAR_HEIGHT = 44;
const STAGE_MARGINS = 44;
const SIDE_MARGINS = 16;

export function BarSizeSlider(props: ScaleProps) {
  const t = useTranslate();
  const { label, detail } = SETTING_RECORDS.barScale;
  return (
    <SettingsRow title={label} description={detail} control={<Percentage of={props.value} />}>
      <ScaleSlider label={t(label)} {...props} />
      <StandardSizeButton {...props} />
    </SettingsRow>
  );
}

interface BarColourChoiceProps {
  value: BarTheme;
  scale: number;
  onChange: (theme: BarTheme) => void;
}

export function BarColourChoice({ value, scale, onChange }: BarColourChoiceProps) {
  const t = useTranslate();
  const record = SETTING_RECORDS.barTheme;
  return (
    <SettingsRow title={record.label} description={record.detail}>
      <div role="group" className={styles.skins} aria-label={t(record.label)}>
        {record.options.map(({ value: id, label, detail = '' }) => (
          <button
            key={id}
            type="button"
            aria-pressed={id === value}
            title={t(detail)}
            onClick={() => onChange(id)}
          >
            <span className={styles.swatch} style={barSkinVars(id)} />
            <strong>{t(label)}</strong>
            <small>{t(detail)}</small>
          </button>
        ))}
      </div>
      <BarPreview theme={value} scale={scale} />
    </SettingsRow>
  );
}

function BarPreview({ theme, scale }: { theme: BarTheme; scale: number }) {
  const size = {
    blockSize: Math.round(BAR_HEIGHT * scale) + STAGE_MARGINS,
    '--bar-room': `${Math.round(BAR_WIDTHS.listening * scale) + SIDE_MARGINS}px`,
  };
  return (
    <div className={styles.stage} style={size}>
      <BarSample theme={theme} scale={scale} />
    </div>
  );
}
