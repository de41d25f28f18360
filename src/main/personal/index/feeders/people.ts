// The people of the meeting store, each with the keys by which a question finds them.
import type { Person } from '../../../../shared/meetings/records.ts';
import type { GraphBatch } from '../graph/vocabulary.ts';
import { entityKeysFor } from '../links/names.ts';
import { parseTime, texts } from './common.ts';

const MAX_NAME = 120;

export function personNodeId(personId: string): string {
  return `person:${personId}`;
}

export function peopleBatch(people: readonly Person[]): GraphBatch {
  const fed = people
    .filter(({ id }) => id)
    .map((person) => ({
      ...person,
      node: personNodeId(person.id),
      names: texts(person.names, MAX_NAME),
      emails: texts([person.handles.email], Infinity),
    }));
  return {
    nodes: fed.map(
      ({ node, names, emails, handles, confirmedByUser, role, company, createdAt, updatedAt }) => {
        const ts = parseTime(createdAt);
        return {
          id: node,
          kind: 'person',
          ts,
          src: 'meeting',
          srcRev: updatedAt || null,
          body: {
            ts,
            names,
            emails,
            handles: Object.fromEntries(Object.entries(handles).filter(([, handle]) => handle)),
            confirmed: confirmedByUser,
            role,
            company,
          },
        };
      },
    ),
    entityKeys: fed.flatMap(({ node, names, emails }) => entityKeysFor(node, names, emails)),
  };
}
