// Document folders: a folder of 500 short files checked for changes, searched and shown, and a page of unclosed tags.
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { readableHtml } from '../../src/main/abilities/documents/formats/readable-page.ts';
import { stopDocuments } from '../../src/main/abilities/documents/register.ts';
import { registerKnowledgeIpc } from '../../src/main/abilities/folders/handlers.ts';
import { searchKnowledge } from '../../src/main/abilities/folders/search/search.ts';
import { folderNames } from '../../src/main/abilities/folders/store/changes.ts';
import { createFolder } from '../../src/main/abilities/folders/store/folders.ts';
import { refreshFolder } from '../../src/main/abilities/folders/store/refresh.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { longestHold, median, timeRuns, type Figure } from '../measure.ts';

const ITEMS = 500;
const SUBJECTS = ['renewal', 'refund', 'delivery', 'audit', 'training'];
const TAGS_BYTES = 25 * 1024 * 1024;

function fill(folder: string): void {
  mkdirSync(join(folder, 'Tickets'), { recursive: true });
  for (let item = 0; item < ITEMS; item++) {
    const subject = SUBJECTS[item % SUBJECTS.length];
    const text = `Ticket ${item} asks about the ${subject}. It was answered on day ${item} by desk ${item % 7}.\n`;
    writeFileSync(join(folder, 'Tickets', `ticket-${item}.txt`), text.repeat(10));
  }
}

const took = async (runs: number, work: () => unknown) => median(await timeRuns(runs, work));

async function timeUnclosedTags(bytes: number): Promise<number> {
  const html = '<div><p><a href="x">'.repeat(bytes / 20);
  return took(1, () => readableHtml(html));
}

export default async function measure(): Promise<Figure[]> {
  const { host, remove } = installFakeHost();
  const undos = registerKnowledgeIpc();
  try {
    const { path } = await createFolder({ name: 'Acme', kind: 'client' });
    fill(path);
    const takingIn = await longestHold(() => refreshFolder('Acme'));
    const page = host.openPage().knowledge;
    const search = () => searchKnowledge('who answered the refund ticket 41', { folders: ['Acme'] });
    await search();
    const searching = await longestHold(search);
    const ms = (name: string, value: number, goal?: number): Figure => ({ name, value, unit: 'ms', goal });
    return [
      ms('a refresh that finds nothing changed', await took(10, () => refreshFolder('Acme')), 100),
      ms('a search after the first', await took(5, search), 300),
      ms('what the page shows of the folder', await took(10, () => page.get('Acme')), 200),
      ms("the folders' names, once known", await took(100, folderNames), 1),
      ms('longest hold while 500 files are taken in', takingIn, 50),
      ms('longest hold while searching', searching, 50),
      {
        name: 'unclosed tags: time for 25 MB, by that for a quarter of it',
        value: (await timeUnclosedTags(TAGS_BYTES)) / (await timeUnclosedTags(TAGS_BYTES / 4)),
        unit: 'times',
        goal: 6,
      },
    ];
  } finally {
    for (const undo of undos) undo();
    await stopDocuments();
    remove();
  }
}
