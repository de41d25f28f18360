// Saving to Google Docs and bringing documents back, through the real relay to a stand-in that keeps them.
import { expect, test, vi } from 'vitest';
import { toolContext } from '../../../../test/support/agent/tools.ts';
import { playServices } from '../../../../test/support/connections/play-services.ts';
import type { RecordedRequest } from '../../../../test/support/connections/service-recorder.ts';
import { agreeAtGoogle, installGoogle } from '../../../../test/support/connections/use-google.ts';
import { useLocalApi } from '../../../../test/support/local-api/use-local-api.ts';
import { asList, asRecord, asString, type UnknownRecord } from '../../../shared/basics/records.ts';
import { addNoteReturning } from '../notes/store/notes.ts';
import { findNote } from './content.ts';
import { driveDocsQuery, findGoogleDoc, pickDoc } from './find.ts';
import { forgetConsent } from './google-calls.ts';
import { saveToGoogleDoc } from './save.ts';
import { googleDocTools } from './tools.ts';

const api = useLocalApi();

const OLD = '1AbCdEfGhIjKlMnOpQrStUv';
const DOCS = 'docs.googleapis.com/v1/documents';

/** One document that is there, and room for a new one. */
async function playDocs() {
  await installGoogle(api());
  await agreeAtGoogle('scope=docs,drive');
  const texts = new Map([[OLD, 'Before\n']]);
  const titles = new Map([[OLD, 'Plan for May']]);
  const read = (id: string) => () => {
    const lines = (texts.get(id) ?? '').split('\n').slice(0, -1);
    const content = lines.map((line) => ({
      paragraph: { elements: [{ textRun: { content: `${line}\n` } }] },
    }));
    return { title: titles.get(id), documentId: id, body: { content } };
  };
  const write =
    (id: string) =>
    ({ body }: RecordedRequest) => {
      for (const request of asList(asRecord(body).requests)) {
        const { text } = asRecord(asRecord(request).insertText);
        if (text) texts.set(id, `${texts.get(id) ?? ''}${asString(text)}\n`);
      }
      return {};
    };
  await playServices({
    'GET www.googleapis.com/drive/v3/files': { files: [{ id: OLD, name: 'Plan for May' }] },
    [`GET ${DOCS}/${OLD}`]: read(OLD),
    [`POST ${DOCS}/${OLD}:batchUpdate`]: write(OLD),
    [`POST ${DOCS}`]: ({ body }: RecordedRequest) => {
      titles.set('new', asString(asRecord(body).title));
      return { documentId: 'new' };
    },
    [`GET ${DOCS}/new`]: read('new'),
    [`POST ${DOCS}/new:batchUpdate`]: write('new'),
  });
  return texts;
}

function call(name: string, args: UnknownRecord) {
  const tool = googleDocTools.find((item) => item.name === name);
  if (!tool) throw new Error(`There is no ${name}.`);
  return tool.run(args, toolContext());
}

test('text is saved as a new document, or at the end of the one that has the title', async () => {
  const texts = await playDocs();
  const link = 'https://docs.google.com/document/d/new/edit';
  expect(await call('gdocs.save', { text: '# Shopping\n\nTea and milk' })).toMatchObject({
    text: expect.stringMatching(
      /^Created the Google Doc "Shopping" and read it back by its id\. .*give the user/,
    ),
    readBack: { detail: link, proves: 'doc' },
  });
  const added = await saveToGoogleDoc({ markdown: 'And sugar', title: 'plan for may', append: true });
  expect(added).toMatchObject({ ok: true, id: OLD, appended: true, confirmed: true, title: 'Plan for May' });
  expect(texts.get(OLD)).toContain('And sugar');
});

test('what did not fit is never confirmed', async () => {
  await playDocs();
  const { text, readBack } = await call('gdocs.save', {
    text: `${'word '.repeat(100)}\n\n`.repeat(400),
    title: 'Long',
  });
  expect(text).toContain('\nNOT CONFIRMED: ');
  expect(readBack).toBeUndefined();
});

test('a document is found by its name, and its text is given', async () => {
  await playDocs();
  const { text } = await call('gdocs.read', { name: 'may', aloud: false });
  expect(text).toBe(`"Plan for May" — https://docs.google.com/document/d/${OLD}/edit\n\nBefore`);
  expect(await findGoogleDoc({ name: 'June' })).toMatchObject({ ok: false, values: { name: 'June' } });
  expect((await call('gdocs.read', { latest: false })).text).toContain('FAILED: say which doc');

  const named = (...names: string[]) => names.map((name) => ({ id: name, name }));
  const pick = (wanted: string, ...names: string[]) => pickDoc(named(...names), wanted)?.id;
  expect(pick('plan', 'Old plan', 'Plan for May')).toBe('Plan for May');
  expect(pick('plan', 'Plan for May', 'PLAN')).toBe('PLAN');
  expect(pick('', 'Newest', 'Older')).toBe('Newest');
  expect(driveDocsQuery(String.raw`a'b\c`)).toContain(String.raw`name contains 'a\'b\\c'`);
});

test('without a connection the consent page opens, but only once in a while', async () => {
  forgetConsent();
  await installGoogle(api());
  const save = () => saveToGoogleDoc({ markdown: 'Hello' });
  expect(await save()).toMatchObject({ ok: false, reason: 'not-connected', connectOpened: true });
  const again = await save();
  expect(again).toMatchObject({ ok: false, reason: 'not-connected' });
  expect(again).not.toHaveProperty('connectOpened');
  expect(await saveToGoogleDoc({ markdown: ' ' })).toMatchObject({ reason: 'empty' });
  vi.unstubAllEnvs();
});

test('finds a note by what it says, and one named by small words alone by its title', async () => {
  for (const title of ['To do', 'Rent'])
    addNoteReturning('I heard that it is to do with May.', 'typed', 0, { title });
  const titleOf = async (words: string) => (await findNote(words, false))?.title;
  expect(await Promise.all(['rent', 'to do', 'that'].map(titleOf))).toEqual(['Rent', 'To do', undefined]);
});
