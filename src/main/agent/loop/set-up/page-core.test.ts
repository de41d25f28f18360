// Which page a run's coordinator starts on.
import { expect, it, vi } from 'vitest';
import { prepareTaskCore, type TaskCoreOptions } from './page-core.ts';

const TABS = [
  null,
  { active: true },
  { active: false, url: 'https://other.test' },
  { active: true, url: 'https://front.test' },
];

it.each<[string, TaskCoreOptions['tabs'], string]>([
  ['the tab in front', async () => ({ ok: true, result: TABS }), 'https://front.test'],
  ['a blank page when the list is late', () => new Promise(() => {}), 'about:blank'],
  ['a blank page when the list fails', () => Promise.reject(new Error('gone')), 'about:blank'],
])('starts on %s', async (_case, tabs, url) => {
  const initialise = vi.fn();
  await prepareTaskCore({
    connected: () => true,
    tabs,
    initialise,
    signal: new AbortController().signal,
    budgetMs: 5,
  });
  expect(initialise).toHaveBeenCalledExactlyOnceWith(url);
});

it('starts nothing for a run that was cancelled meanwhile', async () => {
  const [controller, initialise] = [new AbortController(), vi.fn()];
  const tabs = async () => {
    controller.abort();
    return { ok: true, result: TABS };
  };
  await prepareTaskCore({ connected: () => true, tabs, initialise, signal: controller.signal });
  expect(initialise).not.toHaveBeenCalled();
});
