// The rows that settings cards are made of. They look plain texts up themselves, so give them in English.
import { ChevronDown } from 'lucide-react';
import { useId, useState, type ComponentProps, type ReactNode } from 'react';
import type { Said } from '../../../shared/language/said.ts';
import { SegmentedChoice, ToggleSwitch, type ChoiceProps } from '../controls/choices.tsx';
import { useTranslate, useTranslateMaybe } from '../language/language-provider.tsx';
import { Card } from '../layout/card.tsx';
import { SettingsSlider } from './settings-fields.tsx';
import styles from './settings-rows.module.css';

interface RowTexts {
  title: ReactNode;
  description?: ReactNode | Said;
  /** The row's anchor name for the guided tour. */
  tour?: string;
}

/** Holds rows, with a hairline between them. The Settings page already wraps its blocks in one. */
export function SettingsCard(props: ComponentProps<'div'>) {
  return <Card flush {...props} />;
}

interface SettingsRowProps extends RowTexts {
  /** At the end of the row. */
  control?: ReactNode;
  /** For a control that names itself by the title. */
  titleId?: string;
  /** Under the texts, at full width. */
  children?: ReactNode;
}

/** A row with any control, or with a block of its own under its texts. */
export function SettingsRow({ title, description, tour, control, titleId, children }: SettingsRowProps) {
  const translate = useTranslateMaybe();
  return (
    <div className={styles.row} data-tour={tour}>
      <div className={styles.line}>
        <div className={styles.texts}>
          <div id={titleId} className={styles.title}>
            {translate(title)}
          </div>
          {description && <div className={styles.description}>{translate(description)}</div>}
        </div>
        {control && <div className={styles.control}>{control}</div>}
      </div>
      {children}
    </div>
  );
}

export function SettingsInfoRow(texts: RowTexts) {
  return <SettingsRow {...texts} />;
}

interface ToggleRowProps extends RowTexts {
  enabled?: boolean;
  /** It cannot be switched just now. */
  disabled?: boolean;
  onChange?: (enabled: boolean) => void;
}

export function ToggleRow({ enabled = false, disabled, onChange, ...texts }: ToggleRowProps) {
  const titleId = useId();
  const control = (
    <ToggleSwitch
      on={enabled}
      disabled={disabled}
      labelledBy={titleId}
      onChange={() => onChange?.(!enabled)}
    />
  );
  return <SettingsRow {...texts} titleId={titleId} control={control} />;
}

export function ChoiceRow<Value extends string>(props: RowTexts & ChoiceProps<Value>) {
  const { value, options, onChange, ...texts } = props;
  const titleId = useId();
  const control = <SegmentedChoice {...{ value, options, onChange }} labelledBy={titleId} />;
  return <SettingsRow {...texts} titleId={titleId} control={control} />;
}

interface SliderRowProps extends RowTexts {
  title: string;
  /** A duration in milliseconds. */
  value: number;
  onChange: (value: number) => void;
}

export function SliderRow({ value, onChange, ...texts }: SliderRowProps) {
  const t = useTranslate();
  const seconds = t('{seconds}s', { seconds: (value / 1000).toFixed(1) });
  return (
    <SettingsRow
      {...texts}
      control={
        <strong>
          <bdi>{seconds}</bdi>
        </strong>
      }
    >
      <SettingsSlider
        label={t(texts.title)}
        aria-valuetext={seconds}
        min={500}
        max={4000}
        step={100}
        {...{ value, onChange }}
      />
    </SettingsRow>
  );
}

/** Starts a group of rows. The title is written in capitals. */
export function SettingsSectionTitle({ title }: { title: string }) {
  const t = useTranslate();
  return <h2 className={styles.sectionTitle}>{t(title)}</h2>;
}

/** Hides the less used rows of a section. Closed whenever it is created. */
export function MoreSettingsFold({ children }: { children: ReactNode }) {
  const t = useTranslate();
  const [open, setOpen] = useState(false);
  return (
    <>
      <button
        type="button"
        className={styles.fold}
        data-settings-fold
        aria-expanded={open}
        onClick={() => setOpen(!open)}
      >
        {t(open ? 'Fewer settings' : 'More settings')}
        <ChevronDown size={16} aria-hidden />
      </button>
      {open && <div className={styles.folded}>{children}</div>}
    </>
  );
}
