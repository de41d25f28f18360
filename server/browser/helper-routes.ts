// Where the browser helper is downloaded. Without a hosted site, that is the copy which came with the program.
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { listFiles, writeArchive } from '../../src/main/core/archive/zip.ts';
import { browserLabel, extensionsPageUrl } from '../../src/shared/browser/browsers.ts';
import { CHROME_HELPER_PAGE } from '../../src/shared/browser/helper-guide.ts';
import { page } from '../http/page.ts';
import { json, refuse, type Reply, type Route } from '../http/route.ts';

const DOWNLOAD = '/dorvane-helper.zip';

function helperPage(browserId: string | null): Reply {
  const browser = browserLabel(browserId);
  const address = `<b dir="ltr">${extensionsPageUrl(browserId)}</b>`;
  return page(200, {
    title: `The Dorvane helper for ${browser}`,
    english: `Download it and unzip it into a folder that you will keep. Open ${address}, turn on Developer mode, press Load unpacked and choose that folder. Then press Connect in Dorvane.`,
    arabic: `نزّل المساعد وفكّ ضغطه في مجلد تحتفظ به. افتح ${address}، وفعّل «وضع المطوّر»، ثم اضغط Load unpacked واختر ذلك المجلد. بعدها اضغط «ربط» في Dorvane.`,
    action: `<a class="action" href="${DOWNLOAD}" download>Download the helper · <span lang="ar">نزّل المساعد</span></a>`,
  });
}

function helperArchive(folder = ''): Reply {
  const parts = listFiles(folder).map((name) => ({ name, data: readFileSync(path.join(folder, name)) }));
  if (parts.length === 0) return refuse(404, 'This copy of Dorvane was built without its browser helper.');
  return { status: 200, headers: { 'content-type': 'application/zip' }, body: writeArchive(parts) };
}

export const HELPER_ROUTES: readonly Route[] = [
  {
    method: 'GET',
    path: CHROME_HELPER_PAGE,
    access: 'anyone',
    answer: ({ url }) => helperPage(url.searchParams.get('browser')),
  },
  {
    method: 'GET',
    path: DOWNLOAD,
    access: 'anyone',
    answer: (_, { extensionFolder }) => helperArchive(extensionFolder),
  },
  // No store lists this copy, so one that is loaded from a folder is the right one.
  { method: 'GET', path: '/api/chrome-helper', access: 'anyone', answer: () => json({ storeUrl: null }) },
];
