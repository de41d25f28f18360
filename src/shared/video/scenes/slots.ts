// What a scene template asks for: named slots, each with a kind and its limits.

interface SlotNotes {
  /** Whether the slot may be left out. */
  optional?: true;
  /** A hint for the model that fills the slot. */
  note?: string;
}

export type TextSlot = SlotNotes & {
  kind: 'text';
  max: number;
  /** Names what stands beside it, as "Q1" and "Week 2" do, and states no figure. */
  isName?: true;
  /** Of a name, which is never shortened: one that is longer than `max` is drawn smaller, or on two lines. */
  longest?: number;
};
export type ListSlot = SlotNotes & { kind: 'list'; min: number; max: number; of: SlotSpec };
export type GroupSlot = SlotNotes & { kind: 'group'; fields: SlotSpecs };

/** Text lengths are in UTF-16 units, in which the page that draws the text measures it too. */
export type SlotSpec =
  | TextSlot
  | ListSlot
  | GroupSlot
  /** One word that occurs in the text slot `of` beside it. */
  | (SlotNotes & { kind: 'word'; of: string })
  | (SlotNotes & { kind: 'number' })
  | (SlotNotes & { kind: 'int'; min?: number; max?: number })
  | (SlotNotes & { kind: 'choice'; of: readonly string[] })
  | (SlotNotes & { kind: 'hex' })
  | (SlotNotes & { kind: 'icon' })
  /** The id of one of the user's own pictures or clips. */
  | (SlotNotes & { kind: 'asset'; media: 'image' | 'video' })
  /** Part of a picture: its left, top, right and bottom end, as shares of the whole. */
  | (SlotNotes & { kind: 'part' })
  /** A position in the list slot `of` beside it. */
  | (SlotNotes & { kind: 'index'; of: string });

export type SlotSpecs = Readonly<Record<string, SlotSpec>>;

export type SlotValue = string | number | SlotValue[] | SlotValues;

export interface SlotValues {
  [name: string]: SlotValue;
}

export const text = (max: number, note?: string): TextSlot => ({ kind: 'text', max, ...(note && { note }) });

/** The name of a bar, a row or a point. */
export const nameText = (max: number): TextSlot => ({ ...text(max), isName: true });

export const LONGEST_NAME = 32;

/** What somebody is called. */
export const ownName = (max: number): TextSlot => ({
  ...text(max, "but a person's name whole"),
  longest: LONGEST_NAME,
});

export const number = (note?: string): SlotSpec => ({ kind: 'number', ...(note && { note }) });

export const choice = (of: readonly string[], note: string): SlotSpec => ({ kind: 'choice', of, note });

export const icon: SlotSpec = { kind: 'icon' };

export const wordOf = (of: string, note?: string): SlotSpec => ({ kind: 'word', of, ...(note && { note }) });

/** Which item of the list slot `of` is marked. */
export const marked = (of: string, usual: string): SlotSpec => ({
  kind: 'index',
  of,
  optional: true,
  note: `from 0, the one that is asked about; else ${usual} is marked`,
});

export const asset = (media: 'image' | 'video', note?: string): SlotSpec => ({
  kind: 'asset',
  media,
  ...(note && { note }),
});

export const list = (min: number, max: number, of: SlotSpec, note?: string): ListSlot => ({
  kind: 'list',
  min,
  max,
  of,
  ...(note && { note }),
});

export const group = (fields: SlotSpecs): GroupSlot => ({ kind: 'group', fields });

export const optional = (spec: SlotSpec): SlotSpec => ({ ...spec, optional: true });
