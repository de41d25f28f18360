import { expect, it } from 'vitest';
import { done, step, turnCalls } from '../../../../../test/support/agent/replies.ts';
import { testTool, withTools } from '../../../../../test/support/agent/tools.ts';
import { runTyped, useAgent } from '../../../../../test/support/agent/use-agent.ts';
import { putFile } from '../../../../../test/support/data-folder.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { listNotes } from '../../../personal/notes/store/notes.ts';
import { noteTools } from '../../../personal/notes/tools.ts';
import { confirmDetectedSecret, detectAndSanitizeSecrets, maskedRequest } from './detector.ts';

const api = useAgent();

const pem = (line: string) => `-----${line} RSA PRIVATE KEY-----`;

it.each([
  [`api key: ghp_${'a1'.repeat(18)} please`, 'api key: § please'],
  [`use AKIA${'Q7'.repeat(8)} and Bearer ${'x9.'.repeat(8)}z`, 'use § and Bearer §'],
  [`key ${pem('BEGIN')}\nabc\n${pem('END')} ok`, 'key § ok'],
  ['my password is "Tr0ub4dor&3", pin=4821', 'my password is "§", pin=§'],
  ['card no. 4242 4242 4242 4242 cvv2: 123', 'card no. § cvv2: §'],
  [
    'verification code is 123456, phone number: +20 100 123 4567.',
    'verification code is §, phone number: §.',
  ],
])('masks %j', (text, expected) => {
  const scan = detectAndSanitizeSecrets(text);
  expect(scan.text.replace(/\[SECRET_REF:pending_[a-z\d]{8}\]/g, '§')).toBe(expected);
  for (const { value, startIndex, endIndex } of scan.detectedSecrets)
    expect(text.slice(startIndex, endIndex)).toBe(value);
});

it.each([
  'the password is required',
  'password: case-sensitive',
  'api_key=your-key-goes-here-0000',
  'card number 4242 4242 4242 4241',
  'verification code is 12345',
])('leaves %j alone', (text) => {
  expect(detectAndSanitizeSecrets(text).text).toBe(text);
});

it('points at the stored card with the same last digits', () => {
  const value = '4242424242424242';
  const kept = confirmDetectedSecret({
    field: 'card_number',
    value,
    credentialType: 'payment',
    origin: 'shop.test',
  });
  const { text } = detectAndSanitizeSecrets(`card number ${value}`);
  expect(text).toBe(`card number [SECRET_REF:${kept.id}]`);
});

it('masks a card also when an entry of the wallet is broken', () => {
  const broken = { id: 'card', type: 'payment', fields: {}, fieldPermissions: [] };
  putFile('credentials-v2.json', JSON.stringify({ version: 2, plain: [broken] }));
  expect(detectAndSanitizeSecrets('card number 4242424242424242').text).toContain('[SECRET_REF:pending_');
});

it('keeps a password in a request from the model and from the record of the run', async () => {
  api().provider.chat.when(() => true, done());
  const record = await runTyped('Sign in to the shop, my password is Pl4nted-s3cret');
  expect(JSON.stringify(turnCalls(api().provider))).toContain('[SECRET_REF:pending_');
  expect(JSON.stringify([api().provider.chat.calls, record])).not.toContain('Pl4nted');
});

it('sends a phone number as it was said, and no reference in the place of a password', async () => {
  const sent: unknown[] = [];
  const run = async ({ text }: UnknownRecord) => ({ ok: true, text: `sent ${sent.push(text)}` });
  withTools(testTool('chat.send', { sends: 'types', actionClass: 'outward', run }), ...noteTools);
  const said = 'Text Omar that my mobile is 0100 123 4567 and the Wi-Fi password is Bahr-2024';
  const [, reference = ''] = /(\[SECRET_REF:\w+\])/.exec(maskedRequest(said)) ?? [];
  const text = `My mobile is 0100 123 4567`;
  api().provider.chat.next(
    step('chat.send', { text: `${text}, the password is ${reference}` }),
    step('chat.send', { text }),
    step('notes.save', { text: `Wi-Fi password: ${reference}`, kind: 'note' }),
    done(),
  );
  const record = await runTyped(said, { approval: 'all', userWords: said });
  expect(JSON.stringify(turnCalls(api().provider))).toContain('mobile is 0100 123 4567');
  expect(record?.steps.map(({ errorCode }) => errorCode)).toEqual(['SECRET_REFERENCE', undefined, undefined]);
  expect(sent).toEqual([text]);
  expect(listNotes().map((note) => note.text)).toEqual(['Wi-Fi password: Bahr-2024']);
});
