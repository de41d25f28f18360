// Google Docs: saving text there with its formatting, and having documents read out.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { asRecord, asString } from '../../../shared/basics/records.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import { handle } from '../../core/bridge/handle.ts';
import { findGoogleDoc, readGoogleDocAloud } from './find.ts';
import { forgetConsent } from './google-calls.ts';
import { saveToGoogleDoc } from './save.ts';
import { googleDocTools } from './tools.ts';

/** Gives its own undo, for a process that outlives the program. */
export function registerGoogleDocs(): Unsubscribe {
  handle('gdocs:save', (request) => {
    const { markdown, title, document, append } = asRecord(request);
    return saveToGoogleDoc({
      markdown: asString(markdown),
      title: asString(title),
      document: asString(document),
      append: append === true,
    });
  });
  handle('gdocs:read', (request) => {
    const { document, name, aloud } = asRecord(request);
    const lookup = { document: asString(document), name: asString(name) };
    return aloud === false ? findGoogleDoc(lookup) : readGoogleDocAloud(lookup, 'always');
  });
  const undos = [registerTools(googleDocTools), forgetConsent];
  return combinedUndo(undos);
}
