// Decides whether a dictation is for Quillet, and takes it down the right branch.
import { said } from '../../../shared/language/said.ts';
import { logger } from '../../core/log/logger.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { isIncognito } from '../../core/store/incognito.ts';
import { type QuilletContext, quilletContext } from './context.ts';
import { handOff } from './hand-off.ts';
import { entriesFor, warm } from './project/project-files.ts';
import { couldNot, done, type QuilletRequest, type QuilletResult, typedAsSaid } from './request.ts';
import { SnippetStore } from './snippet-store.ts';
import { type QuilletCue, readQuilletCue, saidQuilletName, type SnippetCue } from './speech/cues.ts';
import { resolveFileMentions } from './speech/file-mentions.ts';
import { readCodeHandoff } from './speech/handoff-phrases.ts';
import { writeCode, writeDocument } from './write.ts';

const log = logger('quillet');

const snippets = new SnippetStore(() => dataPath('quillet-snippets.json'));

const NO_EDITOR = { style: 'path', title: null, rawTitle: '' } as const;
const BY_KEY: QuilletContext = { ...NO_EDITOR, mode: 'code', where: 'no editor (the Quillet key)' };
const BY_NAME: QuilletContext = { ...NO_EDITOR, mode: 'doc', where: 'an app (Quillet by name)' };

type CodeCue = Extract<QuilletCue, { kind: 'code' }>;

async function saveSnippet(
  request: QuilletRequest,
  context: QuilletContext,
  name: string,
  body: string,
): Promise<QuilletResult | null> {
  if (context.mode !== 'code') {
    return couldNot(
      request,
      said('Save a code snippet from a code file, so Quillet knows the language.'),
      'Quillet: snippet needs a code file',
    );
  }
  const written = await writeCode(request, context, body);
  if (request.signal.aborted) return null;
  if (!written)
    return typedAsSaid(request, body, said("Quillet couldn't write that snippet — try again in a moment."));
  const isStored = !isIncognito() && snippets.put(name, written.code, written.language, body);
  request.notice?.(
    isStored
      ? said('Saved as the code snippet "{name}".', { name })
      : said("The code is in, but the snippet couldn't be saved."),
  );
  return { kind: 'code', text: written.code, reason: `Quillet snippet "${name}" saved` };
}

async function answerSnippet(
  request: QuilletRequest,
  context: QuilletContext,
  cue: SnippetCue,
): Promise<QuilletResult | null> {
  if (cue.kind === 'snippet-save') return saveSnippet(request, context, cue.name, cue.body);
  const { name } = cue;
  const noSuchSnippet = said('No code snippet called "{name}".', { name });
  const snippet = snippets.find(name);
  if (!snippet) return couldNot(request, noSuchSnippet, 'Quillet: no such snippet');
  if (cue.kind === 'snippet-delete') {
    if (snippets.remove(name))
      return done(said('Deleted the code snippet "{name}".', { name }), 'Quillet: snippet deleted');
    return couldNot(
      request,
      said('The code snippet "{name}" could not be deleted.', { name }),
      'Quillet: snippet not deleted',
    );
  }
  return { kind: 'code', text: snippet.code, reason: `Quillet snippet "${snippet.name}"` };
}

async function fileReferences(
  request: QuilletRequest,
  context: QuilletContext,
  { body, strong }: CodeCue,
): Promise<QuilletResult | null> {
  const { entries } = await entriesFor(context);
  const { text, resolved, literals } = resolveFileMentions(body, entries, context.style);
  if (resolved.length > 0) {
    log.info(resolved.map(({ spoken, entry }) => `"${spoken}" -> ${entry.path}`).join(', '));
    return { kind: 'refs', text, literals, reason: `Quillet: ${resolved.length} file reference(s)` };
  }
  if (!strong) return null;
  if (entries.length === 0) request.notice?.(said("Quillet couldn't find this project's files."));
  return { kind: 'refs', text: body, literals: [], reason: 'Quillet: no file names matched' };
}

async function answerRequest(
  request: QuilletRequest,
  context: QuilletContext,
  cue: CodeCue,
): Promise<QuilletResult | null> {
  const { body } = cue;
  if (!body) return null;
  if (context.mode === 'chat') return fileReferences(request, context, cue);
  const handoff = readCodeHandoff(body);
  if (handoff) return handOff(request, context, handoff);
  if (context.mode === 'doc') return writeDocument(request, context, body);

  const written = await writeCode(request, context, body);
  if (request.signal.aborted) return null;
  if (written) return { kind: 'code', text: written.code, reason: `Quillet ${written.language || 'code'}` };
  return typedAsSaid(
    request,
    body,
    said("Quillet couldn't write code just now — typed what you said instead."),
  );
}

/** The key and the name make Quillet act in any application. */
function contextOutsideEditors(text: string, cue: QuilletCue, armed: boolean): QuilletContext | null {
  if (armed) return BY_KEY;
  return cue.kind === 'code' && saidQuilletName(text) ? BY_NAME : null;
}

/** Null leaves the dictation as it is. Never rejects. */
export async function runQuillet(request: QuilletRequest): Promise<QuilletResult | null> {
  const { text, focus, settings, verbatim, armed } = request;
  if (settings.quillet === false) return null;
  if (verbatim && !armed) return null;
  const ofWindow = quilletContext(focus);
  if (ofWindow) warm(ofWindow);

  const cue: QuilletCue = armed ? { kind: 'code', body: text.trim(), strong: true } : readQuilletCue(text);
  const context = ofWindow ?? contextOutsideEditors(text, cue, armed);
  if (cue.kind === 'none' || !context) return null;
  log.info(`${cue.kind} in ${context.where}`);
  try {
    return await (cue.kind === 'code'
      ? answerRequest(request, context, cue)
      : answerSnippet(request, context, cue));
  } catch (error) {
    log.error('failed:', error);
    return null;
  }
}
