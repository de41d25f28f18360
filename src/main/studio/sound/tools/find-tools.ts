// `sound.find` and `sound.library`.
import { asList, isOneOf, toText } from '../../../../shared/basics/records.ts';
import { said } from '../../../../shared/language/said.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { type Call, limitsOf } from '../../footage/tools/target.ts';
import { textArgument } from '../../video-projects/tools/arguments.ts';
import { libraryState, listRoots } from '../library/library.ts';
import { isMomentKind, MOMENTS } from '../rules/moments.ts';
import { find, PLACES } from '../service/find.ts';
import { myServices, setMyServices } from '../service/my-services.ts';
import { addFolder, removeFolder, rescanAll } from '../service/scanning.ts';
import { SOUND_KINDS, SOURCES } from '../sources.ts';
import { numberArgument } from './arguments.ts';
import { findText } from './lines.ts';

const LONGEST_PATH = 1000;

export async function runFind(call: Call): Promise<ToolResult> {
  const { args, context } = call;
  const what = textArgument(args.what, 300);
  if (!what) return failed('say what sound is needed in "what"');
  context.progress(said('Looking for the right sound'));
  const kind = textArgument(args.kind, 12);
  const moment = textArgument(args.moment, 16);
  const where = textArgument(args.where, 10);
  const result = await find({
    what,
    ...(isOneOf(kind, SOUND_KINDS) && { kind }),
    ...(isMomentKind(moment) && { moment }),
    seconds: numberArgument(args.seconds),
    bpm: numberArgument(args.bpm),
    key: textArgument(args.key, 12),
    where: isOneOf(where, PLACES) ? where : 'anywhere',
    commercial: args.commercial !== false,
    underSpeech: args.under_speech === true,
    ...limitsOf(call),
  });
  const text = findText(result, (await listRoots()).length > 0);
  const hasRule = isMomentKind(moment) && result.layers.length > 1;
  return succeeded(hasRule ? `Rule: ${MOMENTS[moment].why}\n${text}` : text);
}

function chooseServices(given: unknown): string {
  const wanted = asList(given)
    .map((item) => toText(item).trim().toLowerCase())
    .filter(Boolean);
  const chosen = SOURCES.filter(({ id, name }) =>
    wanted.some((item) => id === item || name.toLowerCase().includes(item)),
  );
  setMyServices(chosen.map(({ id }) => id));
  if (chosen.length === 0) return 'No sound services recorded.';
  return `The user's sound services: ${chosen.map(({ name }) => name).join(', ')}. They are searched first.`;
}

async function describeLibrary(): Promise<string> {
  const { roots, files, measured, scanning } = await libraryState();
  if (roots.length === 0) {
    const mine = myServices();
    return [
      'No sound folders yet. Add one with sound.library add (an SFX library, sample packs, music folder).',
      ...(mine.length > 0 ? [`The user's sound services: ${mine.join(', ')}.`] : []),
    ].join('\n');
  }
  const progress = scanning ? ` — measuring ${scanning.root}: ${scanning.done}/${scanning.total}` : '';
  return [
    `${files} sounds, ${measured} measured${progress}.`,
    ...roots.map((root) => `- ${root.path}: ${root.files} files, ${root.measured} measured`),
  ].join('\n');
}

/** One action for each call: the first that is given. */
export async function runLibrary({ args }: Call): Promise<ToolResult> {
  const add = textArgument(args.add, LONGEST_PATH);
  if ((add || args.scan) && isIncognito())
    return failed('the sound library takes up nothing new while incognito is on');
  if (add) {
    const { ok, message } = await addFolder(add);
    return ok ? succeeded(message) : failed(message);
  }
  const remove = textArgument(args.remove, LONGEST_PATH);
  if (remove) {
    await removeFolder(remove);
    return succeeded(`Removed ${remove} from the sound folders (the files are untouched).`);
  }
  if (Array.isArray(args.services)) return succeeded(chooseServices(args.services));
  if (args.scan) await rescanAll();
  return succeeded(await describeLibrary());
}
