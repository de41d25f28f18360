// Text inputs, selects and checkboxes. Each has a label; `hideLabel` keeps it for screen readers only.
import { ChevronDown, Search } from 'lucide-react';
import { useId, type ComponentProps, type ReactNode } from 'react';
import { useUiLanguage } from '../language/language-provider.tsx';
import { classNames } from '../styles/class-names.ts';
import styles from './fields.module.css';

export interface Option<Value extends string = string> {
  value: Value;
  label: string;
}

export interface FieldTexts {
  label: string;
  hideLabel?: boolean;
  hint?: ReactNode;
  /** Replaces the hint and marks the control invalid. */
  error?: string | null;
  /** Goes on the whole field, not on the control. */
  className?: string;
}

interface ControlAttributes {
  id: string;
  'aria-describedby': string | undefined;
  'aria-invalid': true | undefined;
}

/** A label above, a hint or an error below, and any control between them. */
export function Field(props: FieldTexts & { children: (attributes: ControlAttributes) => ReactNode }) {
  const { label, hideLabel, hint, error, className, children } = props;
  const id = useId();
  const note = error || hint;
  const noteId = note ? `${id}-note` : undefined;
  return (
    <div className={classNames(styles.field, className)}>
      <label htmlFor={id} className={hideLabel ? 'visually-hidden' : styles.label}>
        {label}
      </label>
      {children({ id, 'aria-describedby': noteId, 'aria-invalid': error ? true : undefined })}
      {note && (
        <p id={noteId} className={error ? styles.error : styles.hint} role={error ? 'alert' : undefined}>
          {note}
        </p>
      )}
    </div>
  );
}

type TextProps<Tag extends 'input' | 'textarea'> = FieldTexts &
  Omit<ComponentProps<Tag>, 'value' | 'onChange'> & { value: string; onChange: (value: string) => void };

/** The user's words choose their own direction; an empty field follows the interface, for its placeholder. */
function useDirection(value: string) {
  const { dir } = useUiLanguage();
  return value ? 'auto' : dir;
}

export function TextField({
  label,
  hideLabel,
  hint,
  error,
  className,
  onChange,
  ...rest
}: TextProps<'input'>) {
  const dir = useDirection(rest.value);
  return (
    <Field {...{ label, hideLabel, hint, error, className }}>
      {(attributes) => (
        <input
          className={styles.control}
          dir={rest.type === 'number' ? undefined : dir}
          onChange={(event) => onChange(event.target.value)}
          {...attributes}
          {...rest}
        />
      )}
    </Field>
  );
}

/** Grows with its text, from `rows` lines. */
export function TextArea(props: TextProps<'textarea'>) {
  const { label, hideLabel, hint, error, className, onChange, rows = 3, style, ...rest } = props;
  const dir = useDirection(rest.value);
  return (
    <Field {...{ label, hideLabel, hint, error, className }}>
      {(attributes) => (
        <textarea
          className={classNames(styles.control, styles.area)}
          style={{ minBlockSize: `calc(${rows}lh + 18px)`, ...style }}
          dir={dir}
          onChange={(event) => onChange(event.target.value)}
          {...attributes}
          {...rest}
        />
      )}
    </Field>
  );
}

/** The label doubles as the placeholder. */
export function SearchField(props: Omit<TextProps<'input'>, 'hideLabel' | 'hint' | 'error'>) {
  const { label, className, onChange, ...rest } = props;
  return (
    <div className={classNames(styles.search, className)}>
      <Search size={15} aria-hidden />
      <input
        type="search"
        className={styles.control}
        aria-label={label}
        placeholder={label}
        onChange={(event) => onChange(event.target.value)}
        {...rest}
      />
    </div>
  );
}

interface SelectProps<Value extends string>
  extends FieldTexts, Omit<ComponentProps<'select'>, 'value' | 'onChange'> {
  value: Value;
  options: readonly (Option<Value> & { disabled?: boolean })[];
  onChange: (value: Value) => void;
}

export function Select<Value extends string>(props: SelectProps<Value>) {
  const { label, hideLabel, hint, error, className, options, onChange, ...rest } = props;
  const choose = (index: number) => {
    const chosen = options[index];
    if (chosen) onChange(chosen.value);
  };
  return (
    <Field {...{ label, hideLabel, hint, error, className }}>
      {(attributes) => (
        <div className={styles.select}>
          <select
            className={styles.control}
            onChange={(event) => choose(event.target.selectedIndex)}
            {...attributes}
            {...rest}
          >
            {options.map((option) => (
              <option key={option.value} value={option.value} disabled={option.disabled}>
                {option.label}
              </option>
            ))}
          </select>
          <ChevronDown size={15} aria-hidden />
        </div>
      )}
    </Field>
  );
}

interface CheckboxProps extends Omit<ComponentProps<'input'>, 'onChange' | 'type'> {
  checked: boolean;
  onChange: (checked: boolean) => void;
  children: ReactNode;
}

export function Checkbox({ onChange, className, title, children, ...rest }: CheckboxProps) {
  return (
    <label className={classNames(styles.checkbox, className)} title={title}>
      <input type="checkbox" onChange={(event) => onChange(event.target.checked)} {...rest} />
      {children}
    </label>
  );
}

interface SliderProps extends Omit<ComponentProps<'input'>, 'onChange' | 'type'> {
  label: string;
  value: number;
  min: number;
  max: number;
  onChange: (value: number) => void;
}

export function Slider({ label, onChange, className, ...rest }: SliderProps) {
  const filled = ((rest.value - rest.min) / (rest.max - rest.min)) * 100;
  return (
    <input
      type="range"
      className={classNames(styles.slider, className)}
      style={{ '--filled': `${filled}%` }}
      aria-label={label}
      onChange={(event) => onChange(event.target.valueAsNumber)}
      {...rest}
    />
  );
}
