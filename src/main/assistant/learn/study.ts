// Words that ask for a teacher open the study page and start no run.
import { readStudyCue } from '../../../shared/agent/spoken/study-cue.ts';
import { logger } from '../../core/log/logger.ts';
import { openStudyPage } from '../../core/windows/main-window.ts';

const log = logger('study');

export function maybeOpenStudy(words: string, addressed: boolean): boolean {
  const found = readStudyCue(words, { addressed });
  if (!found) return false;
  log.info(`"${found.cue}" — opening the teacher${found.topic ? ' on a topic' : ''}`);
  openStudyPage(found.topic);
  return true;
}
