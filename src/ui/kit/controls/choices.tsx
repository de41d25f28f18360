// Controls for choosing: the switch, the segmented choice, tabs and option cards.
import type { LucideIcon } from 'lucide-react';
import { useId, type KeyboardEvent, type ReactNode } from 'react';
import { CheckMark } from '../brand/brand-marks.tsx';
import { useTranslate } from '../language/language-provider.tsx';
import { classNames } from '../styles/class-names.ts';
import styles from './choices.module.css';
import type { Option } from './fields.tsx';

/** A control without visible words of its own needs one of these. */
interface Named {
  label?: string;
  labelledBy?: string;
}

interface ToggleSwitchProps extends Named {
  on: boolean;
  /** Takes no value: the caller decides what a press means. */
  onChange?: () => void;
  disabled?: boolean;
  /** The tooltip, in place of "On" or "Off". */
  title?: string;
}

export function ToggleSwitch({ on, onChange, disabled, title, label, labelledBy }: ToggleSwitchProps) {
  const t = useTranslate();
  return (
    <button
      type="button"
      role="switch"
      className={styles.switch}
      aria-checked={on}
      aria-label={label}
      aria-labelledby={labelledBy}
      title={title ?? t(on ? 'On' : 'Off')}
      disabled={disabled}
      onClick={() => onChange?.()}
    />
  );
}

export interface ChoiceProps<Value extends string> {
  value: Value;
  options: readonly (Option<Value> & { /** The label is in this language, and stays so. */ lang?: string })[];
  onChange: (value: Value) => void;
}

/** Looks its options' labels up itself, so give them in English. */
export function SegmentedChoice<Value extends string>(props: ChoiceProps<Value> & Named) {
  const t = useTranslate();
  return (
    <div role="group" className={styles.segments} aria-label={props.label} aria-labelledby={props.labelledBy}>
      {props.options.map((option) => (
        <button
          key={option.value}
          type="button"
          lang={option.lang}
          aria-pressed={option.value === props.value}
          onClick={() => props.onChange(option.value)}
        >
          {option.lang ? option.label : t(option.label)}
        </button>
      ))}
    </div>
  );
}

interface TabsProps<Value extends string> extends ChoiceProps<Value> {
  label: string;
  options: readonly (Option<Value> & { count?: number; icon?: LucideIcon })[];
  /** The selected tab's content. */
  children?: ReactNode;
}

export function Tabs<Value extends string>({ label, value, options, onChange, children }: TabsProps<Value>) {
  const id = useId();
  const selected = options.findIndex((option) => option.value === value);

  function moveByKey(event: KeyboardEvent<HTMLElement>) {
    const forward = getComputedStyle(event.currentTarget).direction === 'rtl' ? -1 : 1;
    const targets: Partial<Record<string, number>> = {
      ArrowRight: selected + forward,
      ArrowLeft: selected - forward,
      Home: 0,
      End: -1,
    };
    const target = targets[event.key];
    if (target === undefined) return;
    event.preventDefault();
    const index = (target + options.length) % options.length;
    document.getElementById(`${id}-${index}`)?.focus();
    const option = options[index];
    if (option) onChange(option.value);
  }

  return (
    <div className={styles.tabs}>
      <div role="tablist" className={styles.tabList} aria-label={label} onKeyDown={moveByKey}>
        {options.map((option, index) => (
          <button
            key={option.value}
            id={`${id}-${index}`}
            type="button"
            role="tab"
            aria-selected={index === selected}
            tabIndex={index === Math.max(0, selected) ? 0 : -1}
            onClick={() => onChange(option.value)}
          >
            {option.icon && <option.icon size={15} aria-hidden />}
            {option.label}
            {option.count !== undefined && <span className={styles.count}>{option.count}</span>}
          </button>
        ))}
      </div>
      {children && (
        <div role="tabpanel" className={styles.tabPanel} aria-labelledby={`${id}-${selected}`}>
          {children}
        </div>
      )}
    </div>
  );
}

interface OptionCardProps {
  title: ReactNode;
  description?: ReactNode;
  icon?: ReactNode;
  selected: boolean;
  disabled?: boolean;
  onSelect: () => void;
  className?: string;
}

/** A choice that needs a sentence of explanation. Lay several out in a `Grid`. */
export function OptionCard(props: OptionCardProps) {
  return (
    <button
      type="button"
      className={classNames(styles.option, props.className)}
      aria-pressed={props.selected}
      disabled={props.disabled}
      onClick={props.onSelect}
    >
      {props.icon}
      <span className={styles.optionTexts}>
        <strong>{props.title}</strong>
        {props.description && <span>{props.description}</span>}
      </span>
      <span className={styles.optionMark}>{props.selected && <CheckMark size={11} />}</span>
    </button>
  );
}
