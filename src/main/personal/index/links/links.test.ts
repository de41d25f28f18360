import { expect, test } from 'vitest';
import { nodeOf, NOON } from '../../../../../test/support/index/nodes.ts';
import { openIndex } from '../../../../../test/support/index/open-index.ts';
import { DAY_MS, HOUR_MS, MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import type { GraphService } from '../store/graph-service.ts';
import { ingest } from '../store/ingest.ts';
import { entityKeysFor, nameCandidates } from './names.ts';

/** What was linked by rules, as "from relation to confidence". */
function linksOf(service: GraphService): string[] {
  const rows = service.stmt(`SELECT * FROM edge WHERE via LIKE 'link:%' ORDER BY a, b`).all();
  return rows.map(({ a, rel, b, conf }) => [a, rel, b, conf].join(' '));
}

const meeting = (id: string, ts: number, endMs?: number) =>
  nodeOf('meeting', id, { endMs, title: 'Velvet curtains' }, { ts });
const dictation = (id: string, ts: number, text = 'hello') => nodeOf('dictation', id, { text }, { ts });
const person = (id: string, names: string[], confirmed = true) => nodeOf('person', id, { names, confirmed });

test('what is done while a meeting goes on belongs to it, whichever is stored first', () => {
  const service = openIndex();
  const end = NOON + HOUR_MS;
  const early = [
    dictation('before', NOON - 90 * SECOND_MS),
    dictation('too early', NOON - 3 * MINUTE_MS),
    dictation('after', end + 5 * MINUTE_MS),
  ];
  ingest(service, { nodes: early });
  ingest(service, { nodes: [meeting('mtg:1', NOON, end), meeting('mtg:0', NOON - 12.4 * HOUR_MS, end)] });
  ingest(service, { nodes: [dictation('within', end), dictation('too late', end + 11 * MINUTE_MS)] });
  const links = linksOf(service).filter((link) => link.includes('mtg:1'));
  expect(links).toEqual(['after during mtg:1 0.6', 'before during mtg:1 0.9', 'within during mtg:1 0.9']);

  // A meeting that is stored with other times replaces its links.
  ingest(service, { nodes: [meeting('mtg:1', NOON + 30 * MINUTE_MS)] });
  expect(linksOf(service).filter((link) => link.includes('mtg:1'))).toEqual([]);
});

test('a text is linked to the confirmed people whom it names', () => {
  const service = openIndex();
  ingest(service, {
    nodes: [
      person('person:1', ['Lina Haddad']),
      person('person:2', ['Omar Ali']),
      person('person:3', ['Omar Naguib']),
      person('person:4', ['Hoda'], false),
      dictation('d1', NOON, 'Ask Lina Haddad and Hoda'),
      dictation('d2', NOON, 'Ask lina and omar'),
    ],
  });
  expect(linksOf(service)).toEqual(['d1 mentions person:1 0.8', 'd2 mentions person:1 0.6']);
});

test('a later note or run follows up on the meeting that it speaks of, and on what was promised', () => {
  const service = openIndex();
  const run = (id: string, request: string, ts: number) => nodeOf('run', id, { request }, { ts });
  ingest(service, {
    nodes: [
      person('person:1', ['Lina Haddad']),
      meeting('mtg:1', NOON),
      nodeOf('commitment', 'cmt:1', { text: 'Send the velvet samples to Cairo' }),
    ],
    edges: [{ a: 'person:1', rel: 'attended', b: 'mtg:1' }],
  });
  ingest(service, {
    nodes: [
      dictation('same', NOON + 2 * DAY_MS, 'Lina wants velvet curtains'),
      dictation('one word', NOON + 2 * DAY_MS, 'Lina wants velvet'),
      dictation('late', NOON + 3 * DAY_MS + MINUTE_MS, 'Lina wants velvet curtains'),
      run('does it', 'send velvet samples', NOON + 5 * DAY_MS),
      run('earlier', 'send velvet samples', NOON - MINUTE_MS),
    ],
  });
  expect(linksOf(service).filter((link) => link.includes('follows'))).toEqual([
    'does it follows cmt:1 0.7',
    'same follows mtg:1 0.6',
  ]);
});

test('people are looked up by their names, first names and addresses', () => {
  const keys = entityKeysFor('person:1', ['Speaker 2', 'Lina Haddad', 'You'], ['Lina.H@example.com', 'none']);
  expect(keys.map(({ key }) => key)).toEqual(['lina haddad', 'lina', 'lina.h@example.com', 'lina h']);
  expect(nameCandidates('Did omar@example.com call Lina H?')).toEqual([
    'omar@example.com',
    'did',
    'did omar',
    'omar',
    'omar example',
    'example',
    'example com',
    'com',
    'com call',
    'call',
    'call lina',
    'lina',
  ]);
});
