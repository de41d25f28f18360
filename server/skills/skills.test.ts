// The procedure library as a run meets it, and the two routes on which the user's own model learns.
import { expect, it } from 'vitest';
import { useLocalApi } from '../../test/support/local-api/use-local-api.ts';
import { shippedSkills } from '../../test/support/prompts.ts';
import { call } from '../../src/main/core/account/api-call.ts';
import { forRoute, routeSentinel } from '../../src/main/core/routes/server-prompts.ts';
import { wordSet } from '../../src/shared/text/word-sets.ts';

const api = useLocalApi();

const post = (path: string, body: unknown, headers: Record<string, string> = {}) =>
  call(path, {
    method: 'POST',
    headers: { 'content-type': 'application/json', ...headers },
    body: forRoute(JSON.stringify(body)),
  });

it('has every procedure that the program names', () => {
  const named =
    wordSet(`browser.forms browser.research calendar.google chat.whatsapp code.handoff desktop.apps docs.write
    files.organise mail.gmail media.play office.sheets screen.record social.post terminal.commands uploads.web waiting.long
    clips.transcribe mail.unsubscribe capcut.edit davinci.edit premiere.edit aftereffects.animate adobe.express`);
  expect(new Set(shippedSkills().ids).isSupersetOf(named)).toBe(true);
});

it('gives a run what fits its hints, and the same again under a pin', async () => {
  api().provider.chat.always('ok');
  const body = { messages: [{ role: 'system', content: `Rules.${routeSentinel('skills')}` }] };
  const hints = 'files,mail,email-writing,role.teacher,invoice';
  const first = await post('/api/agent', body, { 'x-dorvane-skill-hints': hints });
  const pin = first.headers.get('x-dorvane-skills') ?? '';
  expect(pin).toMatch(/^mail\.gmail@\d+,files/);
  const again = await post('/api/agent', body, {
    'x-dorvane-skill-hints': 'excel',
    'x-dorvane-skill-pin': pin,
  });
  expect(again.headers.get('x-dorvane-skills')).toBe(pin);
  const none = await post('/api/agent', body, { 'x-dorvane-skill-hints': 'role.teacher' });
  expect(none.headers.has('x-dorvane-skills')).toBe(false);

  const [one, two, three] = api().provider.chat.calls.map(({ system }) => system);
  expect(one).toContain('shows the address, the subject and the exact text');
  expect(one).not.toContain('<<dorvane');
  expect(two).toBe(one);
  expect(three).toBe('Rules.');
});

it('lets the model learn from a session without its pictures when it takes none', async () => {
  const { chat } = api().provider;
  const skill = { title: 'Match payouts', when: '', applies: ['payouts'], body: '1. Open the sheet' };
  chat.next({ status: 400, body: '{"error":{"message":"no image input"}}' });
  chat.next(JSON.stringify({ skills: [skill, { title: 'Without steps' }] }));
  const session = {
    narration: [{ at: 1, text: 'I match the payouts' }],
    activity: ['move', 'click'].map((kind) => ({ at: 1, kind, app: 'excel' })),
    screenshots: [{ at: 1, app: 'excel', title: 'Payouts', dataUrl: 'data:image/jpeg;base64,AAAA' }],
  };
  expect(await (await post('/api/learn', session)).json()).toEqual({ skills: [skill] });
  const sent = chat.calls.map(({ body }) => JSON.stringify(body));
  expect(sent.map((text) => text.includes('base64,AAAA'))).toEqual([true, false]);
  expect(sent[1]).toContain('I match the payouts');
  expect(sent[1]).toContain('click');
  expect(sent[1]).not.toContain('move');
});

it('asks the model for a way out, and never takes a submitted skill for refused', async () => {
  api().provider.chat.next('{"hint": "Press Ctrl+S"}');
  api().provider.chat.next('{"hint": ""}');
  expect(await (await post('/api/heal', { task: 'save it' })).json()).toMatchObject({ hint: 'Press Ctrl+S' });
  expect(await (await post('/api/heal', { task: 'save it' })).json()).toEqual({});
  expect((await post('/api/heal/outcome', {})).status).toBe(204);
  expect((await post('/api/skills/submit', {})).status).toBe(501);
});
