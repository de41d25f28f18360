// The procedure library, and what a run learns. What needs people who review it is for a hosted service.
import { randomUUID } from 'node:crypto';
import { asList, asRecord, asStrings, asTrimmed, isRecord } from '../../src/shared/basics/records.ts';
import type { ServerContext } from '../context.ts';
import { type ApiRequest, hostedOnly, json, type Reply, type Route } from '../http/route.ts';
import { askForJson } from '../models/ask-for-json.ts';

const DRAFTS = 5;

function search({ url }: ApiRequest, { skills }: ServerContext): Reply {
  const id = url.searchParams.get('id');
  const found = id === null ? skills.search(url.searchParams.get('q') ?? '') : [skills.get(id)];
  const results = found.flatMap((skill) =>
    skill ? [{ id: skill.id, version: skill.version, title: skill.title }] : [],
  );
  return json({ results });
}

/** A way out of a problem that a run is stuck on. */
async function heal(request: ApiRequest, context: ServerContext): Promise<Reply> {
  const { task, skillIds, signature, error, observations, environment, research, app } = await request.json();
  const facts = { task, skillIds, signature, error, observations, environment, research, app };
  const answer = await askForJson(context, request.signal, {
    prompt: 'agent-heal@1',
    content: JSON.stringify(facts),
  });
  if ('refusal' in answer) return answer.refusal;
  const hint = asTrimmed(asRecord(answer.value).hint);
  return json(hint ? { patchId: randomUUID(), hint } : {});
}

const picture = (shot: unknown) => {
  const { app, title, at, dataUrl } = asRecord(shot);
  return [
    { type: 'text', text: JSON.stringify({ screenshot: { at, app, title } }) },
    { type: 'image_url', image_url: { url: dataUrl, detail: 'low' } },
  ];
};

/** A model that cannot see, or that takes fewer pictures, says so with one of these. */
const refusesPictures = ({ status }: Reply) => [400, 404, 413, 415, 422].includes(status);

/** Writes procedures from a session in which the user showed a job. Nothing of it is kept. */
async function learn(request: ApiRequest, context: ServerContext): Promise<Reply> {
  const { screenshots, activity, ...evidence } = await request.json();
  // Where the pointer went tells nothing of a job, and is more than many models can read.
  const clicks = asList(activity).filter((event) => asRecord(event).kind === 'click');
  const words = { type: 'text', text: JSON.stringify({ ...evidence, activity: clicks }) };
  const pictures = asList(screenshots).flatMap(picture);
  const ask = (content: unknown[]) =>
    askForJson(context, request.signal, { prompt: 'agent-learn-job@1', content });
  let answer = await ask([words, ...pictures]);
  if ('refusal' in answer && pictures.length > 0 && refusesPictures(answer.refusal))
    answer = await ask([words]);
  if ('refusal' in answer) return answer.refusal;
  const drafts = asList(asRecord(answer.value).skills)
    .filter(isRecord)
    .map(({ title, when, applies, body }) => ({
      title: asTrimmed(title),
      when: asTrimmed(when),
      applies: asStrings(applies),
      body: asTrimmed(body),
    }));
  return json({ skills: drafts.filter(({ title, body }) => title && body).slice(0, DRAFTS) });
}

export const SKILL_ROUTES: readonly Route[] = [
  { method: 'GET', path: '/api/skills/search', access: 'signed-in', answer: search },
  { method: 'POST', path: '/api/heal', access: 'agreed', answer: heal },
  // There is nobody to tell whether a hint helped.
  { method: 'POST', path: '/api/heal/outcome', access: 'agreed', answer: () => ({ status: 204 }) },
  { method: 'POST', path: '/api/learn', access: 'agreed', answer: learn },
  // The runs that are uploaded hold nothing of what was done.
  { method: 'GET', path: '/api/runs/recipes', access: 'signed-in', answer: () => json({ recipes: [] }) },
  hostedOnly('/api/skills/submit', 'The review of skills'),
  hostedOnly('/api/skills/mine', 'The review of skills'),
  hostedOnly('/api/skills/propose', 'The review of skills'),
];
