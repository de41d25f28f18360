// The dictation bar's size and colours.
import type { BarTheme } from '../../../../shared/settings/settings.ts';
import { BarSample } from '../../../dictation/bar/bar-sample.tsx';
import { barSkins, barSkinVars } from '../../../dictation/bar/skins.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import { Percentage } from '../pane-parts.tsx';
import styles from './appearance.module.css';
import { ScaleSlider, StandardSizeButton, type ScaleProps } from './scale-slider.tsx';

const BAR_HEIGHT = 44;
const STAGE_MARGINS = 44;

export function BarSizeSlider(props: ScaleProps) {
  const t = useTranslate();
  return (
    <SettingsRow
      title="Bar size"
      description="Drag for a bigger or smaller bar. It changes on screen as you drag, so aim it against your own display rather than against this number."
      control={<Percentage of={props.value} />}
    >
      <ScaleSlider label={t('Bar size')} {...props} />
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
  return (
    <SettingsRow
      title="Colour"
      description="What the bar is made of. Every theme keeps the same four jobs in the same four places — the wave is always the colour that means Dorvane can hear you, and the check is always the colour that means it is finished — so changing this changes how loud the bar is, never what it is telling you."
    >
      <div role="group" className={styles.skins} aria-label={t('Colour')}>
        {barSkins.map(({ id, label, note }) => (
          <button
            key={id}
            type="button"
            aria-pressed={id === value}
            title={t(note)}
            onClick={() => onChange(id)}
          >
            <span className={styles.swatch} style={barSkinVars(id)} />
            <strong>{t(label)}</strong>
            <small>{t(note)}</small>
          </button>
        ))}
      </div>
      <BarPreview theme={value} scale={scale} />
    </SettingsRow>
  );
}

function BarPreview({ theme, scale }: { theme: BarTheme; scale: number }) {
  return (
    <div className={styles.stage} style={{ blockSize: Math.round(BAR_HEIGHT * scale) + STAGE_MARGINS }}>
      <BarSample theme={theme} scale={scale} />
    </div>
  );
}
