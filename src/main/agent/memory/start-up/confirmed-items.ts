// Confirmed review items that the memory's sections never got are added to them, once. From then on they follow the facts.
import { logger } from '../../../core/log/logger.ts';
import { tombstones } from '../facts/agent-facts.ts';
import { memoryDir } from '../folder.ts';
import { factsOfItem } from '../items/as-facts.ts';
import { followFacts, restates } from '../items/follow-facts.ts';
import { memoryFilePath, readMemoryFile, writeMemoryFile } from '../items/memory-file.ts';
import { addsNothing } from '../sections/both-hold.ts';
import { allDocs } from '../sections/files.ts';
import { factsIn } from '../sections/overview.ts';
import { saveFacts } from '../sections/save.ts';
import { tokeniseOnce } from '../text/measures.ts';
import { keepSafetyCopy } from './into-sections.ts';

export function addConfirmedItems(): void {
  const file = readMemoryFile();
  if (file.followsFacts) return;
  const dir = memoryDir();
  const docs = allDocs(dir);
  if (docs.some(({ problem }) => problem)) return;
  const facts = factsIn(docs);
  const { left } = followFacts(file.items, facts);
  const words = tokeniseOnce();
  const isIn = (texts: readonly { text: string }[], text: string) =>
    texts.some((other) => restates(text, other.text, words));
  // Of which the memory knows only a part.
  const fuller = file.items.filter(
    ({ status, text }) => status === 'confirmed' && facts.some((fact) => addsNothing(fact.text, text)),
  );
  // What the user had forgotten, or has corrected since, must not come back.
  const missing = [...left.filter(({ text }) => !isIn(facts, text)), ...fuller].filter(
    ({ text }) => !isIn(tombstones(), text),
  );
  if (left.length > 0) keepSafetyCopy(dir, memoryFilePath());
  saveFacts(dir, missing.flatMap(factsOfItem));
  writeMemoryFile({ ...file, followsFacts: true });
  logger('memory').info(`of ${left.length} confirmed item(s) without a fact, ${missing.length} became one`);
}
