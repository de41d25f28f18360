import { afterEach, expect, test, vi } from 'vitest';
import { JobDesk } from './job-desk.ts';

afterEach(() => void vi.useRealTimers());

test('a job is handed out once, and one that nobody collects in time fails and never runs', async () => {
  vi.useFakeTimers();
  const onArrival = vi.fn();
  const desk = new JobDesk(onArrival);
  const heard: string[] = [];
  const task = desk.ask('agent_task', { task: 'burn the shelf' }, (text) => heard.push(text));
  expect([desk.pending, onArrival.mock.calls.length]).toEqual([1, 1]);
  const [job] = desk.take();
  expect(desk.take()).toEqual([]);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(desk.report(job!.id, 'Allow: burn')).toBe(true);
  expect(desk.answer(job!.id, { ok: true, text: 'Done.' })).toBe(true);
  expect(desk.answer(job!.id, { ok: true, text: 'Again.' })).toBe(false);
  expect([await task, heard]).toEqual([{ ok: true, text: 'Done.' }, ['Allow: burn']]);

  const late = desk.ask('save_note', { text: 'too late' }, () => {});
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await late).toMatchObject({ ok: false });
  expect(desk.take()).toEqual([]);
});
