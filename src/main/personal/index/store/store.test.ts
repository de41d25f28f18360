import { execFileSync } from 'node:child_process';
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { describe, expect, onTestFinished, test } from 'vitest';
import { indexKeys } from '../../../../../test/support/index/index-keys.ts';
import { indexFolder, openIndex } from '../../../../../test/support/index/open-index.ts';
import type { GraphBatch, GraphEdge, GraphNodeEntry, NodeKind } from '../graph/vocabulary.ts';
import type { GraphService } from './graph-service.ts';
import { deleteKinds, deleteNodes, ingest, mirror } from './ingest.ts';
import { get, has, resolve, resolvePersons, revs } from './lookups.ts';
import { SqlHandle } from './sqlite.ts';
import { backup, checkIntegrity, deleteAll, rebuildStep, requestRebuild, stats } from './upkeep.ts';

const NOON = new Date('2026-03-03T12:00').getTime();

function node(id: string, body: object = {}, more: Partial<GraphNodeEntry> = {}): GraphNodeEntry {
  const kind: NodeKind = more.kind ?? 'note';
  return { id, kind, ts: NOON, src: kind, body: { text: `about ${id}`, ...body }, ...more };
}

const notes = (count: number, from = 0): GraphBatch => ({
  nodes: Array.from({ length: count }, (_, at) =>
    node(`note:${from + at}`, { text: `budget number${from + at}` }),
  ),
});

/** The ids of the nodes that hold the word. */
function found(service: GraphService, word: string): unknown[] {
  const sql = 'SELECT id FROM node WHERE rowid IN (SELECT rowid FROM fts WHERE fts MATCH ?) ORDER BY rowid';
  return service
    .stmt(sql)
    .all(`"${service.blinder.queryTerms(word)[0]}"`)
    .map(({ id }) => id);
}

function edgesOf(service: GraphService, id: string): string[] {
  const rows = service.stmt('SELECT * FROM edge WHERE a = ?1 OR b = ?1 ORDER BY a, rel, b').all(id);
  return rows.map(({ a, rel, b, conf }) => [a, rel, b, conf].join(' '));
}

describe('storing', () => {
  test('an unchanged node is left alone; a changed one has its words, links and keys replaced', () => {
    const service = openIndex();
    const batch = (text: string, edges: GraphEdge[]): GraphBatch => ({
      nodes: [node('note:1', { text })],
      edges,
    });
    const about = (b: string, conf?: number): GraphEdge => ({
      a: 'note:1',
      rel: 'about',
      b,
      ...(conf && { conf }),
    });
    const first = batch('the lease', [about('note:2', 1.7), about('note:1'), about('')]);
    expect(ingest(service, first)).toMatchObject({ stored: ['note:1'], written: 1, unchanged: 0 });
    expect(ingest(service, first)).toMatchObject({ stored: ['note:1'], written: 0, unchanged: 1 });
    expect(edgesOf(service, 'note:1')).toEqual(['note:1 about note:2 1']);
    ingest(service, batch('the rent', [about('note:3', -0.2)]));
    expect([found(service, 'lease'), found(service, 'rents')]).toEqual([[], ['note:1']]);
    expect(edgesOf(service, 'note:1')).toEqual(['note:1 about note:3 0']);
    expect(() => ingest(service, { nodes: [node('note:9'), node('')] })).toThrow('not a node');
    expect(has(service, ['note:9'])).toEqual([]);
  });

  test('a blind reference is one node to all who name it, and stands nowhere in the clear', () => {
    const service = openIndex();
    const ref = '@ctx:slack acme';
    ingest(service, {
      nodes: [node(ref, { app: 'Slack' }, { kind: 'context' }), node('note:1')],
      edges: [{ a: 'note:1', rel: 'about', b: ref }],
    });
    expect(has(service, [ref, '@ctx:other'])).toEqual([ref]);
    const [context] = get(service, [ref]);
    expect(context?.id).toMatch(/^ctx:[\da-f]{20}$/);
    expect(edgesOf(service, 'note:1')).toEqual([`note:1 about ${context?.id} 1`]);
  });

  test('a mirror deletes what has left its source, with all that hangs on it', () => {
    const service = openIndex();
    const child = (id: string, parent: string) => node(id, {}, { kind: 'utterance', src: 'meeting', parent });
    const meeting = (id: string) => node(id, { title: 'Launch' }, { kind: 'meeting', srcRev: '7' });
    ingest(service, {
      nodes: [
        meeting('mtg:a'),
        child('utt:a:1', 'mtg:a'),
        meeting('mtg:b'),
        child('utt:b:1', 'mtg:b'),
        node('note:1'),
      ],
      edges: [{ a: 'note:1', rel: 'about', b: 'utt:a:1' }],
    });
    expect(revs(service, 'meeting', 'meeting')).toEqual(
      new Map([
        ['mtg:a', '7'],
        ['mtg:b', '7'],
      ]),
    );
    const request = { src: 'meeting', rootKind: 'meeting', present: ['mtg:b'] } as const;
    expect(mirror(service, { ...request, present: ['mtg:b'] })).toMatchObject({ deleted: 2 });
    expect(has(service, ['mtg:a', 'utt:a:1', 'utt:b:1', 'note:1'])).toEqual(['utt:b:1', 'note:1']);
    expect(edgesOf(service, 'note:1')).toEqual(['note:1 during mtg:b 0.9']);
    expect([deleteNodes(service, ['note:1', 'gone']), deleteKinds(service, ['meeting'])]).toEqual([1, 2]);
    expect(stats(service).rows).toEqual({});
  });
});

test('finds the utterance near a cited time, and people by names that mean one of them', () => {
  const service = openIndex();
  const utterance = (at: number) =>
    node(
      `utt:${at}`,
      { meetingId: 'mtg_a', offsetMs: at * 1000 },
      { kind: 'utterance', parent: 'mtg:mtg_a' },
    );
  ingest(service, {
    nodes: [node('mtg:mtg_a', {}, { kind: 'meeting' }), utterance(400), utterance(450)],
    entityKeys: [
      ...['Sara Ali', 'sara', 'ali', 'team@example.com'].map((key) => ({ key, person: 'person:1' })),
      ...['Sara Naguib', 'sara', 'team@example.com'].map((key) => ({ key, person: 'person:2' })),
    ],
  });
  const ids = ['[mtg_a@07:42]', 'mtg_a@08:31', 'mtg_a', 'utt:400', 'mtg_b'].map(
    (key) => resolve(service, key)?.id,
  );
  expect(ids).toEqual(['utt:450', undefined, 'mtg:mtg_a', 'utt:400', undefined]);
  const persons = ['Sara', 'SARA ALI', 'Ali', 'the', 'Team@example.com'].map((name) =>
    resolvePersons(service, [name]),
  );
  expect(persons).toEqual([[], ['person:1'], ['person:1'], [], ['person:1', 'person:2']]);
});

describe('the file', () => {
  const reopened = (dir: string, seed?: string, lines: string[] = []) =>
    openIndex(dir, indexKeys(seed), (line) => lines.push(line));

  function rebuilt(service: GraphService): GraphService {
    while (!rebuildStep(service));
    return service;
  }

  test('holds no word in the clear, and its backup opens in another SQLite', () => {
    const dir = indexFolder();
    const service = openIndex(dir);
    const secret = 'Zanzibar';
    ingest(service, {
      nodes: [node('note:1', { text: `${secret} `.repeat(60), title: secret })],
      entityKeys: [{ key: `${secret} Ali`, person: '@person:zanzibar@example.com' }],
    });
    expect(backup(service).bytes).toBeGreaterThan(0);
    const names = readdirSync(dir);
    expect(names).toEqual(expect.arrayContaining(['graph.db', 'graph.db-wal', 'graph.bak.db']));
    for (const name of names) expect(readFileSync(join(dir, name), 'latin1')).not.toMatch(/zanzibar/i);
    const query = (sql: string) =>
      execFileSync('sqlite3', [join(dir, 'graph.bak.db'), sql], { encoding: 'utf8' });
    expect(query('PRAGMA quick_check(1); SELECT id, kind FROM node')).toBe('ok\nnote:1|note\n');
  });

  test('is recovered from the backup when its header is overwritten', () => {
    const dir = indexFolder();
    const service = openIndex(dir);
    ingest(service, notes(600), { source: 'note', value: '600' });
    backup(service);
    service.close();
    writeFileSync(join(dir, 'graph.db'), 'not a database at all', { flag: 'r+' });
    const lines: string[] = [];
    const again = rebuilt(reopened(dir, undefined, lines));
    expect(stats(again)).toMatchObject({ rows: { note: 600 }, rebuilt: true });
    expect(again.recovered).toMatch(/^the index file was damaged .*; 600 row\(s\) recovered$/);
    expect([found(again, 'number599'), again.getCursor('note')]).toEqual([['note:599'], '600']);
    expect(readdirSync(dir).filter((name) => name.startsWith('graph.corrupt-'))).not.toEqual([]);
  });

  test('is kept aside when it was sealed with another key', () => {
    const dir = indexFolder();
    const service = openIndex(dir);
    ingest(service, notes(3));
    service.close();
    const other = reopened(dir, 'other');
    expect(stats(other)).toMatchObject({ rows: {}, recovered: 'sealed with another key' });
    other.close();
    expect(reopened(dir, 'other').recovered).toBeNull();
    expect(readdirSync(dir).filter((name) => /^graph\.orphan-.*\.db$/.test(name))).toHaveLength(1);
  });

  test('goes on with a rebuild where the last run of the program left it', () => {
    const dir = indexFolder();
    const service = openIndex(dir);
    ingest(service, notes(25));
    requestRebuild(service);
    expect(rebuildStep(service, 10)).toBe(false);
    expect([found(service, 'number3'), found(service, 'number13')]).toEqual([['note:3'], []]);
    // As after a crash: nothing is closed.
    const other = new SqlHandle(service.file);
    onTestFinished(() => other.close());
    const again = openIndex(dir);
    ingest(again, notes(1, 100));
    expect([10, 10, 10].map((limit) => rebuildStep(again, limit))).toEqual([false, true, true]);
    expect(found(again, 'budget')).toHaveLength(26);
  });

  test('is checked, rebuilt and emptied on request', () => {
    const dir = indexFolder();
    const service = openIndex(dir);
    ingest(service, notes(5));
    expect(checkIntegrity(service)).toEqual({ ok: true, detail: 'ok' });
    backup(service);
    deleteAll(service);
    expect(stats(service)).toMatchObject({ rows: {}, lastBackupMs: null });
    expect(readdirSync(dir)).not.toContain('graph.bak.db');
  });
});
