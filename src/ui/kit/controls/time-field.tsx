// A time of day. The browser's own field names its parts in the system's language, whatever that of the page is.
import type { ComponentProps, FocusEvent } from 'react';
import { twoDigits } from '../../../shared/basics/time.ts';
import { localeFor } from '../../../shared/language/local-times.ts';
import { useTranslate, useUiLanguage } from '../language/language-provider.tsx';
import { Field, type FieldTexts } from './fields.tsx';
import styles from './time-field.module.css';

interface TimePartProps extends Omit<ComponentProps<'select'>, 'onChange'> {
  label: string;
  value: number;
  texts: readonly string[];
  /** The number that the first text stands for. */
  from?: number;
  onChange: (value: number) => void;
}

function TimePart({ label, value, texts, from = 0, onChange, ...rest }: TimePartProps) {
  return (
    <select
      aria-label={label}
      value={value - from}
      onChange={(event) => onChange(from + Number(event.target.value))}
      {...rest}
    >
      {texts.map((text, place) => (
        <option key={text} value={place}>
          {text}
        </option>
      ))}
    </select>
  );
}

const MINUTES = Array.from({ length: 60 }, (_, minute) => twoDigits(minute));
const HOURS = Array.from({ length: 24 }, (_, hour) => twoDigits(hour));
const HOURS_OF_A_HALF = ['12', ...Array.from({ length: 11 }, (_, hour) => String(hour + 1))];

/** How the two halves of the day are called, in a language that counts its hours to twelve. */
function halvesOfDay(locale: string | undefined): string[] {
  const clock = new Intl.DateTimeFormat(locale, { hour: 'numeric' });
  const halves = [0, 12].map((hour) => clock.formatToParts(new Date(2000, 0, 1, hour)));
  return halves.flatMap((parts) => parts.find(({ type }) => type === 'dayPeriod')?.value ?? []);
}

interface TimeFieldProps extends FieldTexts {
  /** As "07:30". */
  value: string;
  onChange: (value: string) => void;
  /** The focus has left the field, and not only one of its parts. */
  onLeave?: () => void;
  disabled?: boolean;
}

export function TimeField({ value, onChange, onLeave, disabled, ...texts }: TimeFieldProps) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const halves = halvesOfDay(localeFor(code));
  const [hour = 0, minute = 0] = value.split(':').map(Number);
  const half = halves.length > 0 && hour >= 12 ? 12 : 0;
  const change = (toHour: number, toMinute: number) =>
    onChange(`${twoDigits(toHour)}:${twoDigits(toMinute)}`);
  function noteBlur({ currentTarget, relatedTarget }: FocusEvent) {
    if (!currentTarget.contains(relatedTarget)) onLeave?.();
  }
  return (
    <Field {...texts}>
      {({ id, ...attributes }) => (
        <div role="group" className={styles.clock} aria-label={texts.label} onBlur={noteBlur} {...attributes}>
          <span dir="ltr">
            <TimePart
              id={id}
              label={t('Hour')}
              texts={halves.length > 0 ? HOURS_OF_A_HALF : HOURS}
              from={half}
              value={hour}
              disabled={disabled}
              onChange={(chosen) => change(chosen, minute)}
            />
            :
            <TimePart
              label={t('Minute')}
              texts={MINUTES}
              value={minute}
              disabled={disabled}
              onChange={(chosen) => change(hour, chosen)}
            />
          </span>
          {halves.length > 0 && (
            <TimePart
              label={t('Morning or afternoon')}
              texts={halves}
              value={half / 12}
              disabled={disabled}
              onChange={(chosen) => change((hour % 12) + chosen * 12, minute)}
            />
          )}
        </div>
      )}
    </Field>
  );
}
