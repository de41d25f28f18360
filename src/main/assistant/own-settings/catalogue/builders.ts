// Makes the entries of each kind: a closed choice, on or off, and a number in a range.
import { asNumber, asRecord, isFiniteNumber, toText } from '../../../../shared/basics/records.ts';
import type { Settings, SettingsPatch } from '../../../../shared/settings/settings.ts';
import { patchOf } from '../../../../shared/settings/records.ts';
import {
  shownAmount,
  type Setting,
  type SettingGuard,
  type SettingOption,
  type SettingValue,
} from '../../../../shared/settings/setting.ts';
import { refuse, type Parsed, type SettingEntry } from './entry.ts';
import { isName, named, sameName, words } from './names.ts';

type Place = Pick<SettingEntry, 'id' | 'label' | 'pane'> & {
  /** What people call it besides, in the notation of shared/text/phrases.ts. */
  names: string;
};

interface Choice<Value extends string> extends Place {
  options: readonly SettingOption<Value>[];
  read(settings: Settings): string;
  write(value: Value, settings: Settings): SettingsPatch;
  note?: string;
  /** The model is told what each value means, where a wrong guess would do harm. */
  explained?: true;
}

interface Toggle extends Place {
  read(settings: Settings): boolean;
  write(on: boolean, settings: Settings): SettingsPatch;
}

interface NumberInRange extends Place {
  min: number;
  max: number;
  step: number;
  unit?: '%' | '×';
  read(settings: Settings): number;
  write(value: number): SettingsPatch;
}

/** What a switch accepts. */
export const ON_OR_OFF = 'on | off';

const TRUE_WORDS = new Set('true,on,yes,enable,enabled,1,turn on,switch on,start,show,use it'.split(','));
const FALSE_WORDS = new Set('false,off,no,disable,disabled,0,turn off,switch off,stop,hide,none'.split(','));

export function placed({
  id,
  label,
  pane,
  names,
}: Place): Pick<SettingEntry, 'id' | 'label' | 'pane' | 'words' | 'isCalled'> {
  return { id, label, pane, words: named(names), isCalled: isName(names) };
}

export function choice<const Value extends string>(entry: Choice<Value>): SettingEntry {
  const { label, options, read, write, note, explained } = entry;
  const labels = options.map((option) => option.label).join(', ');
  const chosen = (given: string) =>
    options.find(({ value }) => value.toLowerCase() === given) ??
    options.find((option) => sameName(option.label, given)) ??
    options.find(({ also = '' }) => also.split(',').some((form) => words(form) === given));

  return {
    ...placed(entry),
    accepts: options
      .map(({ value, label: shown }) => (value.includes('/') ? shown.toLowerCase() : value))
      .join(' | '),
    read,
    show: (value) => options.find((option) => option.value === value)?.label ?? toText(value),
    parse(input) {
      const given = words(input);
      if (!given) return refuse(`Say which: ${labels}.`);
      const option = chosen(given);
      return option
        ? { ok: true, value: option.value }
        : refuse(`"${toText(input)}" is not a choice for ${label}. It can be ${labels}.`);
    },
    patch(value, settings) {
      const option = options.find((candidate) => candidate.value === value);
      return option ? write(option.value, settings) : {};
    },
    ...(note !== undefined && { note }),
    ...(explained && {
      meanings: options.map(({ value, label: shown }) => `${value} = ${shown}`).join('; '),
    }),
  };
}

export function toggle(entry: Toggle): SettingEntry {
  const { label, read, write } = entry;
  return {
    ...placed(entry),
    accepts: ON_OR_OFF,
    read,
    show: (value) => (value === true ? 'On' : 'Off'),
    parse(input) {
      const given = words(input);
      if (TRUE_WORDS.has(given)) return { ok: true, value: true };
      if (FALSE_WORDS.has(given)) return { ok: true, value: false };
      return refuse(`${label} is on or off; "${toText(input)}" is neither.`);
    },
    patch: (value, settings) => write(value === true, settings),
  };
}

/** The number in a text, as the entry stores it. */
function fractionOf(text: string, { max, unit }: NumberInRange): number | null {
  const plain = text.replace(/\s*[x×]$/, '');
  const digits = plain.replace(/\s*%$/, '').trim();
  const number = digits ? Number(digits) : NaN;
  if (!Number.isFinite(number)) return null;
  const isPercentage = plain.endsWith('%') || (unit === '%' && number > max && number <= max * 100);
  return isPercentage ? number / 100 : number;
}

function number(entry: NumberInRange): SettingEntry {
  const { label, min, max, step, unit, read, write } = entry;
  const show = (value: SettingValue) => (isFiniteNumber(value) ? shownAmount(value, entry) : toText(value));
  return {
    ...placed(entry),
    accepts: unit === '%' ? `${min * 100}%-${max * 100}%` : `${min}-${max}`,
    read,
    show,
    parse(input): Parsed {
      const given = fractionOf(words(input), entry);
      if (given === null) return refuse(`${label} takes a number, not "${toText(input)}".`);
      if (given < min || given > max)
        return refuse(`${label} goes from ${show(min)} to ${show(max)}; ${toText(input)} is outside that.`);
      return { ok: true, value: Number((Math.round(given / step) * step).toFixed(2)) };
    },
    patch: (value) => (isFiniteNumber(value) ? write(value) : {}),
  };
}

export function guarded(entry: SettingEntry, guard: SettingGuard): SettingEntry {
  return { ...entry, guard };
}

function entryOf(key: string, record: Setting, agent: NonNullable<Setting['agent']>): SettingEntry {
  const place = { ...agent, label: record.label, pane: record.pane };
  const valueIn = (settings: Settings) => asRecord(settings)[key];
  const write = (value: SettingValue) => patchOf(key, value);
  switch (record.kind) {
    case 'switch':
      return toggle({ ...place, read: (settings) => valueIn(settings) === true, write });
    case 'choice':
      return choice({
        ...place,
        options: record.options,
        read: (settings) => toText(valueIn(settings)),
        write,
      });
    case 'amount':
      return number({ ...record, ...place, read: (settings) => asNumber(valueIn(settings)), write });
  }
}

/** The entries of the records that the agent may change. */
export function entriesOf(records: Readonly<Record<string, Setting>>): SettingEntry[] {
  return Object.entries(records).flatMap(([key, record]) => {
    const { agent } = record;
    if (!agent) return [];
    const entry = entryOf(key, record, agent);
    return agent.guard ? guarded(entry, agent.guard) : entry;
  });
}
