import { afterEach, expect, test, vi } from 'vitest';
import type { FolderEntryView, FolderView } from '../../../../shared/folders/folder.ts';
import type { SharedItem } from '../../../../shared/team/workspace.ts';

afterEach(() => void vi.unstubAllGlobals());

test('a section that cannot be read whole is left as it was published, and named', async () => {
  const entry = (id: string, title: string, parts = 1) => ({ id, title, parts }) as FolderEntryView;
  const entries = [
    entry('S1', 'Roles', 2),
    entry('S2', 'Clients', 2),
    entry('S3', 'Empty'),
    entry('S4', 'Meetings'),
  ];
  const read = async (_folder: string, id: string, part: number) =>
    id === 'S2' && part === 2 ? { ok: false } : { ok: true, text: id === 'S3' ? ' ' : `${id} part ${part}` };
  vi.stubGlobal('dorvane', { knowledge: { read } });
  const { publishMind } = await import('./business-mind.ts');

  const posted: [string, object][] = [];
  const post = async (path: string, body: object) => {
    posted.push([path, body]);
    return !JSON.stringify(body).includes('S4');
  };
  const known = [
    { id: 'i1', title: 'Roles', kind: 'mind' },
    { id: 'i2', title: 'Clients', kind: 'mind' },
  ];
  const view = { id: 'mind', entries } as FolderView;
  expect(await publishMind(view, known as SharedItem[], post)).toEqual({
    published: 1,
    failed: ['Clients', 'Meetings'],
  });
  expect(posted).toMatchObject([
    ['/api/org/memory/update', { id: 'i1', text: 'S1 part 1\nS1 part 2' }],
    ['/api/org/memory', { title: 'Meetings', kind: 'mind', scope: 'company' }],
  ]);
});
