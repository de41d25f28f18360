// An agent run as nodes: what was asked and answered, and the documents that came of it.
import { asNumber } from '../../../../shared/basics/records.ts';
import type { FinishedRun } from '../../../../shared/agent/run-row.ts';
import { type GraphBatch, type GraphEdge, type GraphNodeEntry } from '../graph/vocabulary.ts';
import { artifactsFromAnswer, type RunArtifact } from './artifacts.ts';
import { blindRef, parseTime, text } from './common.ts';

const MAX_DOCUMENTS = 20;

type FedRun = Pick<FinishedRun, 'id' | 'startedAt' | 'task' | 'result' | 'outcome' | 'ok' | 'ms' | 'savedMs'>;

export function runNodeId(id: string): string {
  return `run:${id}`;
}

function documentId({ service, extId, url, title }: RunArtifact): string {
  return blindRef('doc', `${service}|${extId || url || title}`);
}

function documentNode(artifact: RunArtifact, run: string, ts: number): GraphNodeEntry {
  const { service, verb, title, url, extId } = artifact;
  return {
    id: documentId(artifact),
    kind: 'document',
    ts,
    parent: run,
    src: 'run',
    body: { ts, service, verb, title: text(title, 200), url: text(url, 600), extId: text(extId, 300) },
  };
}

export function runBatch(run: FedRun): GraphBatch {
  const id = runNodeId(run.id);
  const ts = parseTime(run.startedAt);
  const byId = new Map<string, RunArtifact>();
  for (const artifact of artifactsFromAnswer(text(run.result, Infinity))) {
    const document = documentId(artifact);
    if (!byId.has(document)) byId.set(document, artifact);
  }
  const documents = [...byId.values()].slice(0, MAX_DOCUMENTS);
  const edges: GraphEdge[] = documents
    .filter(({ verb }) => verb !== 'read')
    .map((artifact) => ({ a: id, rel: 'created', b: documentId(artifact), conf: 1, via: 'run' }));
  return {
    nodes: [
      {
        id,
        kind: 'run',
        ts,
        src: 'run',
        body: {
          ts,
          request: text(run.task, 4000),
          answer: text(run.result, 8000),
          outcome: run.outcome ?? (run.ok ? 'done' : 'failed'),
          ok: run.ok,
          ms: asNumber(run.ms),
          savedMs: asNumber(run.savedMs),
        },
      },
      ...documents.map((artifact) => documentNode(artifact, id, ts)),
    ],
    edges,
  };
}
