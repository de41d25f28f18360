import fs from 'node:fs';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { fileText, putFile } from '../../../../../test/support/data-folder.ts';
import { serveOnLoopback } from '../../../../../test/support/local-api/loopback-server.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { updateAccount } from '../../../core/account/credentials.ts';
import { setLocalApiOrigin } from '../../../core/net/addresses.ts';
import { resetRoutes, routes } from '../../../core/routes/route-table.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { applyLexicon } from '../apply/apply-lexicon.ts';
import { lexicon } from '../loaded.ts';
import { registerLexicon, startLexicon, stopLexicon } from '../register.ts';
import { applyLibraryRules, servedLibraryVersion } from './library.ts';
import {
  arabicPromptTerms,
  followLibraryLanguages,
  refreshLibraryIfStale,
  startLibrarySync,
} from './sync.ts';

const api = useLocalApi();
afterEach(stopLexicon);

const ENGLISH = '{ "version": 3, "add": [{ "term": "Zorvek" }], "mishearings": { "zorveck": "Zorvek" } }';
const ARABIC = '{ "version": 2, "add": [{ "term": "دورفين", "prompt": "always" }] }';
const ROUTES = '{ "version": 7, "agentPlanner": "planner-2" }';

/** A hosted service. `answers` is by language, or "routes": a body or a status. */
async function serve(answers: Record<string, string | number>) {
  const asked: string[] = [];
  const server = await serveOnLoopback(({ url = '' }, response) => {
    asked.push(url);
    const answer = answers[/lang=(\w+)/.exec(url)?.[1] ?? 'routes'] ?? 404;
    if (typeof answer === 'number') response.writeHead(answer).end();
    else response.end(answer);
  });
  onTestFinished(() => server.close());
  setLocalApiOrigin(server.origin);
  return { asked, close: () => server.close() };
}

test("the local API's libraries apply without a refusal", async () => {
  const lines = consoleLines();
  await startLibrarySync(
    () => {},
    () => ['en', 'ar'],
  );
  expect(applyLibraryRules('جيت هاب and graph ql').text).toBe('GitHub and GraphQL');
  expect(lines.join('\n')).not.toMatch(/refused|could not|answered/);
  expect(routes().version).toBe(0);
});

test('a served library and route table apply, and apply again offline from their copies', async () => {
  const lines = consoleLines();
  const server = await serve({ en: ENGLISH, routes: ROUTES });
  registerLexicon();
  const loaded = lexicon();
  await startLexicon();
  expect(lexicon()).toBe(loaded);
  expect(applyLexicon('zorveck', loaded, { threshold: 2, fuzzy: false }).text).toBe('Zorvek');
  expect([fileText('library/terms-en.json'), fileText('library/routes.json')]).toEqual([ENGLISH, ROUTES]);

  stopLexicon();
  resetRoutes();
  await server.close();
  expect(applyLibraryRules('zorveck').text).toBe('zorveck');
  await startLexicon();
  expect([applyLibraryRules('zorveck').text, routes().agentPlanner]).toEqual(['Zorvek', 'planner-2']);
  expect(lines).toContain('[library] en v3 from disk: +1 term(s), 1 mis-hearing(s), 0 retired');
  expect(lines).toContainEqual(expect.stringContaining('[library] could not refresh — keeping v3:'));
});

test('a check that came before the user agreed is made up for at the next dictation, with Arabic', async () => {
  const { asked } = await serve({});
  updateAccount({ policyAcknowledged: false });
  await startLibrarySync(
    () => {},
    () => ['en', 'ar'],
  );
  expect(asked).toEqual([]);
  updateAccount({ policyAcknowledged: true });
  expect([refreshLibraryIfStale(), refreshLibraryIfStale()]).toEqual([true, false]);
  await vi.waitFor(() => expect(asked).toContain('/api/library/terms?lang=ar&have=0'));
});

test.each(['{"version":"x"}', '[]', '{"version":', 500])(
  'the answer %j changes nothing, even when the other language changes',
  async (answer) => {
    const answers: Record<string, string | number> = { en: ENGLISH };
    await serve(answers);
    const lines = consoleLines();
    await startLibrarySync(
      () => {},
      () => ['en', 'ar'],
    );

    answers.en = answer;
    api().host.power.events.emit('resume');
    await vi.waitFor(() => expect(lines).toContainEqual(expect.stringContaining('keeping v3')));
    answers.ar = ARABIC;
    api().host.power.events.emit('resume');
    await vi.waitFor(() => expect(servedLibraryVersion()).toBe(30_002));
    expect([applyLibraryRules('zorveck').text, fileText('library/terms-en.json')]).toEqual([
      'Zorvek',
      ENGLISH,
    ]);
  },
);

test('Arabic counts only while it is dictated, a damaged copy is passed over, and a stale check asks for English', async () => {
  const lines = consoleLines();
  fs.mkdirSync(dataPath('library'));
  putFile('library/terms-en.json', '{');
  putFile('library/terms-ar.json', ARABIC);
  const { asked } = await serve({});
  expect(refreshLibraryIfStale()).toBe(false);

  const languages = ['en'];
  const started = startLibrarySync(
    () => {},
    () => languages,
  );
  expect(refreshLibraryIfStale()).toBe(false);
  await started;
  expect(lines).toEqual([expect.stringContaining('the "en" copy on disk was unreadable')]);
  expect(arabicPromptTerms()).toEqual([]);
  languages.push('ar');
  expect(arabicPromptTerms()).toEqual(['دورفين']);
  expect(servedLibraryVersion()).toBe(0);
  followLibraryLanguages();
  await vi.waitFor(() => expect(servedLibraryVersion()).toBe(2));

  expect([refreshLibraryIfStale(), refreshLibraryIfStale(Date.now() + 10 * MINUTE_MS)]).toEqual([
    false,
    true,
  ]);
  await vi.waitFor(() => expect(asked).toHaveLength(4));
  expect(new Set(asked)).toEqual(new Set(['/api/library/terms?lang=en&have=0', '/api/config/routes?have=0']));
});
