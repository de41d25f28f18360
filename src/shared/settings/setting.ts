// What a setting's record says: its type, its start value, what people read of it, and how the agent finds it.
import type { StepText } from '../agent/step-texts.ts';
import { isFiniteNumber } from '../basics/records.ts';
import type { CapabilityId } from '../machine/facts.ts';
import type { SettingsEffect } from './effects.ts';
import type { SettingsPane } from './panes.ts';

export type SettingValue = string | number | boolean | string[];

/** A change that makes the agent ask less, or lets it see more. It is made only after a card that says so. */
export interface SettingGuard {
  loosens(after: SettingValue, before: SettingValue): boolean;
  /** What the change allows, as the card says it. */
  allows: StepText | ((after: SettingValue) => StepText);
}

export interface SettingOption<Value extends string> {
  value: Value;
  label: string;
  /** Further spoken forms, with commas between them. */
  also?: string;
  /** What choosing it means. */
  detail?: string;
}

interface About {
  /** In English, as the interface shows it and the agent says it. An `.ar.ts` file has its Arabic. */
  label: string;
  detail?: string;
  pane: SettingsPane['key'];
  /** Gives it a row in its pane, at once or behind "More settings". Left out, the pane places it by hand. */
  row?: 'shown' | 'folded';
  /** Where the system lacks this, the row says why instead. */
  needs?: CapabilityId;
  /** The running part that must hear of a change. */
  tells?: SettingsEffect;
  /** How the agent finds it. Left out, only the user changes it. */
  agent?: {
    /** Such as "dictation.polish". Records of earlier changes hold it, so it stays as it is. */
    id: string;
    /** What people call it besides its label, in the notation of shared/text/phrases.ts. */
    names: string;
    guard?: SettingGuard;
  };
}

interface Switch extends About {
  kind: 'switch';
  starts: boolean;
}

interface Choice<Value extends string = string> extends About {
  kind: 'choice';
  starts: Value;
  options: readonly SettingOption<Value>[];
}

interface Amount extends About {
  kind: 'amount';
  starts: number;
  min: number;
  max: number;
  step: number;
  /** "%" shows a fraction as a percentage. */
  unit?: '%' | '×';
}

export type Setting = Switch | Choice | Amount;

type ValueOf<One extends Setting> =
  One extends Choice<infer Value> ? Value : One extends Amount ? number : boolean;

export type ValuesOf<Records extends Readonly<Record<string, Setting>>> = {
  -readonly [Key in keyof Records]: ValueOf<Records[Key]>;
};

export function toggle(about: Omit<Switch, 'kind'>): Switch {
  return { kind: 'switch', ...about };
}

export function choice<const Value extends string>(
  about: Omit<Choice<Value>, 'kind' | 'starts'> & { starts: NoInfer<Value> },
): Choice<Value> {
  return { kind: 'choice', ...about };
}

export function amount(about: Omit<Amount, 'kind'>): Amount {
  return { kind: 'amount', ...about };
}

/** What a new installation starts with. */
export function startsOf<Records extends Readonly<Record<string, Setting>>>(
  records: Records,
): ValuesOf<Records>;
export function startsOf(records: Readonly<Record<string, Setting>>): Record<string, unknown> {
  return Object.fromEntries(Object.entries(records).map(([key, { starts }]) => [key, starts]));
}

/** Whether a control offers the value. */
export function offers(record: Setting, value: unknown): boolean {
  switch (record.kind) {
    case 'switch':
      return typeof value === 'boolean';
    case 'choice':
      return record.options.some((option) => option.value === value);
    case 'amount':
      return isFiniteNumber(value) && value >= record.min && value <= record.max;
  }
}

/** An amount as people read it. */
export function shownAmount(value: number, { unit }: Pick<Amount, 'unit'>): string {
  return unit === '%' ? `${Math.round(value * 100)}%` : `${Number(value.toFixed(2))}${unit ?? ''}`;
}
