// Which programs belong together, as the helper reads it.
import { isFiniteNumber } from '../../../shared/basics/records.ts';
import { query } from './helper.ts';
import { readList } from './replies.ts';

/** The others with the mark of that process; none while the helper is away. */
export async function relatives(pid: number): Promise<number[]> {
  return readList((await query('relatives', String(pid)))?.pids).filter(isFiniteNumber);
}
