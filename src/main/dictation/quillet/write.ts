// The requests that need a model: code for the focused file, and prose at the cursor or over the selection.
import { said } from '../../../shared/language/said.ts';
import { modelFailure } from '../../core/account/local-api/process.ts';
import { logger } from '../../core/log/logger.ts';
import { ASK } from '../../core/routes/ask-policies.ts';
import { correctionRoutes } from '../../core/routes/correction-routes.ts';
import type { QuilletContext } from './context.ts';
import { cleanCodeOutput, cleanWritingOutput } from './model/clean-output.ts';
import { generateCode, type Generation } from './model/generate-code.ts';
import { buildQuilletMessages, buildWriteMessages, writeFormatFor } from './model/messages.ts';
import { relevantFiles } from './model/offered-files.ts';
import { RateGate } from './model/rate-gate.ts';
import { languageFor } from './project/languages.ts';
import { entriesFor, filePathIn } from './project/project-files.ts';
import { couldNot, type QuilletRequest, type QuilletResult, typedAsSaid } from './request.ts';

const log = logger('quillet');

const ANSWER_TOKENS = 1200;
const WRITE_ANSWER_TOKENS = 2400;

/** One for all requests: a limit that one of them meets holds for the next. */
const gate = new RateGate();

function generate(
  { settings, signal }: QuilletRequest,
  generation: Omit<Generation, 'routes' | 'gate' | 'signal'>,
) {
  return generateCode({ ...generation, routes: correctionRoutes(settings, 'fix'), gate, signal });
}

/** `language` is a language's id, or empty. Null when no model gave any code. */
export async function writeCode(
  request: QuilletRequest,
  context: QuilletContext,
  body: string,
): Promise<{ code: string; language: string } | null> {
  const project = await entriesFor(context);
  const filePath = await filePathIn(context, project);
  const language = languageFor(filePath);
  const files = language ? relevantFiles(project.entries, filePath, body, language) : [];
  const messages = buildQuilletMessages({ language, filePath, request: body, files });
  log.info(
    `writing ${language?.id ?? 'code'} for ${filePath || 'an unnamed file'} — ${files.length} project file(s) offered, ` +
      `${messages.user.length} chars${project.root ? '' : ', no project folder found'}`,
  );
  const answer = await generate(request, {
    messages,
    clean: (text) => cleanCodeOutput(text, language?.comments ?? 'c'),
    answerTokens: ANSWER_TOKENS,
    policy: ASK.code,
  });
  if (!answer.ok) return null;
  log.info(`${answer.model} answered in ${answer.ms}ms — ${answer.code.split('\n').length} line(s)`);
  return { code: answer.code, language: language?.id ?? '' };
}

export async function writeDocument(
  request: QuilletRequest,
  context: QuilletContext,
  body: string,
): Promise<QuilletResult | null> {
  const fileName = context.title?.file ?? '';
  const format = writeFormatFor(fileName);
  const selection = (await request.readSelection?.().catch(() => '')) ?? '';
  if (request.signal.aborted) return null;
  const hasSelection = selection.trim() !== '';
  request.progress?.(said(hasSelection ? 'Quillet is working on your selection…' : 'Quillet is writing…'));

  const messages = buildWriteMessages({ request: body, selection, format, fileName });
  const material = hasSelection ? `${selection.length} selected char(s)` : 'nothing selected';
  log.info(`writing ${format} in ${context.where} — ${material}, ${messages.user.length} chars`);
  const answer = await generate(request, {
    messages,
    clean: (text) => cleanWritingOutput(text, selection),
    answerTokens: WRITE_ANSWER_TOKENS,
    policy: ASK.writing,
    mustBeWhole: hasSelection,
  });
  if (request.signal.aborted) return null;
  if (answer.ok) {
    log.info(`${answer.model} wrote ${answer.code.length} chars in ${answer.ms}ms`);
    return {
      kind: 'code',
      text: answer.code,
      reason: `Quillet ${format} (${hasSelection ? 'selection' : 'at the cursor'})`,
    };
  }
  if (!hasSelection)
    return typedAsSaid(
      request,
      body,
      said("Quillet couldn't write that just now — typed what you said instead."),
    );
  return couldNot(
    request,
    modelFailure(said("Quillet couldn't do that just now — your text is unchanged. Try again in a moment.")),
    'Quillet: the model did not answer; the selection was left alone',
  );
}
