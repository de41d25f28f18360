// Plays Linear. Its records have the types of Linear's own client, and a query gets what it names. What Linear does not
// know, a field or an input's type, is refused as Linear would refuse it.
import { LinearDocument as Linear } from '@linear/sdk';
import { asRecord, asString, type UnknownRecord } from '../../../src/shared/basics/records.ts';
import type { RecordedRequest } from './service-recorder.ts';
import type { Some } from './some.ts';

const ISSUE: Some<Linear.Issue> = {
  id: 'i1',
  identifier: 'ENG-1',
  title: 'Fix it',
  url: 'https://l.test/1',
  description: 'It is broken.',
  state: { name: 'In Progress' },
  assignee: { name: 'Sara' },
  team: { id: 't1' },
  comments: { nodes: [{ body: 'Soon', user: { name: 'Omar' } }] },
};
const COMMENT: Some<Linear.Comment> = { id: 'c1', body: 'Hello there', url: 'https://l.test/c' };

const READS: Some<Linear.Query> = {
  teams: { nodes: [{ id: 't1', key: 'ENG', name: 'Engineering' }] },
  issues: { nodes: [ISSUE] },
  issue: ISSUE,
  comment: COMMENT,
  workflowStates: { nodes: [{ id: 's2', name: 'In Progress' }] },
};
const WRITES: Some<Linear.Mutation> = {
  issueCreate: { success: true, issue: ISSUE },
  issueUpdate: { success: true, issue: ISSUE },
  commentCreate: { success: true, comment: COMMENT },
};

const OFFICIAL_QUERIES: Readonly<Record<string, { toString(): string }>> = {
  issues: Linear.IssuesDocument,
  issue: Linear.IssueDocument,
  comment: Linear.CommentDocument,
  issueCreate: Linear.CreateIssueDocument,
  issueUpdate: Linear.UpdateIssueDocument,
  commentCreate: Linear.CreateCommentDocument,
};

/** "$id: String" */
function variablesOf(query: string): string[] {
  return query.slice(0, query.indexOf('{')).match(/\$\w+: \w+/g) ?? [];
}

/** Takes the words up to the closing brace off `words`, and gives what they name in `record`. */
function pick(words: string[], record: UnknownRecord): UnknownRecord {
  const picked: UnknownRecord = {};
  for (let name = words.shift(); name && name !== '}'; name = words.shift()) {
    if (!(name in record)) throw new Error(`Cannot query field "${name}".`);
    const value = record[name];
    if (words[0] !== '{') {
      picked[name] = value;
      continue;
    }
    words.shift();
    const within = [value].flat().map((item) => {
      const rest = [...words];
      return { item: pick(rest, asRecord(item)), rest };
    });
    words.splice(0, words.length, ...(within[0]?.rest ?? []));
    const items = within.map(({ item }) => item);
    picked[name] = Array.isArray(value) ? items : items[0];
  }
  return picked;
}

export function isLinearWrite({ body }: RecordedRequest): boolean {
  return asString(asRecord(body).query).startsWith('mutation');
}

export function answerAsLinear(request: RecordedRequest): unknown {
  const query = asString(asRecord(request.body).query);
  // Arguments name no fields, and no two of them nest.
  const [, , ...words] = query.replaceAll(/\([^()]*\)/g, '').match(/[{}]|\w+/g) ?? [];
  try {
    const official = variablesOf(String(OFFICIAL_QUERIES[words[0] ?? ''] ?? query));
    const stranger = variablesOf(query).find((variable) => !official.includes(variable));
    if (stranger) throw new Error(`${stranger} is not what the argument takes.`);
    return { data: pick(words, isLinearWrite(request) ? WRITES : READS) };
  } catch (error) {
    return { errors: [{ message: String(error) }] };
  }
}
