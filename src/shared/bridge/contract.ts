// The contract between the pages and the main process: one table, and the types that both sides take from it.
import type { Unsubscribe } from '../basics/emitter.ts';
import * as dictation from './channels/dictation.ts';
import * as settings from './channels/settings.ts';

export const CHANNELS = {
  incognito: settings.incognito,
  clipboard: dictation.clipboard,
};

type MembersOf<Table> = Table extends { kind: string; channel: string }
  ? Table
  : { [Name in keyof Table]: MembersOf<Table[Name]> }[keyof Table];

type TypesOf<Member> = 'types' extends keyof Member ? NonNullable<Member['types']> : never;

type ByChannel<Kind> = {
  [
    Member in Extract<MembersOf<typeof CHANNELS>, { kind: Kind }> as 'types' extends keyof Member
      ? Member['channel']
      : never
  ]: TypesOf<Member>;
};

/** The typed channels of each kind, by channel name. */
export type Calls = ByChannel<'call'>;
export type Sends = ByChannel<'send'>;
export type Pushes = ByChannel<'subscription'>;

type PageMember<Kind, Types> = [Types] extends [never]
  ? unknown
  : Types extends { delivered: infer Delivered extends unknown[] }
    ? (callback: (...values: Delivered) => void) => Unsubscribe
    : Types extends { pageArgs: infer Args extends unknown[]; result: infer Result }
      ? (...args: Args) => Kind extends 'call' ? Promise<Result> : void
      : never;

type PageSide<Table> = {
  [Name in keyof Table]: Table[Name] extends { kind: infer Kind; channel: string }
    ? PageMember<Kind, TypesOf<Table[Name]>>
    : PageSide<Table[Name]>;
};

/** The `dorvane` object of every page. */
export type PageBridge = PageSide<typeof CHANNELS>;
