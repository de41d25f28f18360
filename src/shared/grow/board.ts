// The leaderboard, as a hosted service answers it.
import { asList, asNumber, asRecord, asString, isRecord, type UnknownRecord } from '../basics/records.ts';
import { PROUD_FROM_DAYS, type MascotMood } from '../mascot/moods.ts';

export const BOARD_TABS = ['streak', 'week', 'level'] as const;
export type BoardTab = (typeof BOARD_TABS)[number];

export type BoardAnswer =
  | { ok: true; board: UnknownRecord }
  | { ok: false; reason: 'signed_out' | 'offline' | 'unavailable'; hostedOnly?: boolean };

export interface BoardRow {
  /** 0 for someone without a place. */
  rank: number;
  name: string;
  me: boolean;
  hidden: boolean;
  level: number;
  streak: number;
  weekXp: number;
  xp: number;
  lastActive: string;
}

export interface Board {
  rows: BoardRow[];
  me: BoardRow | null;
  total: number;
}

function readRow(value: unknown): BoardRow {
  const row = asRecord(value);
  return {
    rank: asNumber(row.rank),
    name: asString(row.name),
    me: row.me === true,
    hidden: row.hidden === true,
    level: asNumber(row.level, 1),
    streak: asNumber(row.streak),
    weekXp: asNumber(row.weekXp),
    xp: asNumber(row.xp),
    lastActive: asString(row.lastActive),
  };
}

export function readBoard({ rows, me, total }: UnknownRecord): Board {
  return {
    rows: asList(rows).map(readRow),
    me: isRecord(me) ? { ...readRow(me), me: true } : null,
    total: asNumber(total),
  };
}

export function boardRowMood({ lastActive, streak }: BoardRow, today: string): MascotMood {
  if (lastActive >= today) return streak >= PROUD_FROM_DAYS ? 'proud' : 'happy';
  return streak > 0 ? 'waiting' : 'calm';
}
