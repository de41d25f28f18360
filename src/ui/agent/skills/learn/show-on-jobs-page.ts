// Puts the panel that starts a session on the Jobs page.
import { JOBS_PAGE_PANELS } from '../../jobs/panels.ts';
import { LearnMyJobPanel } from './learn-my-job-panel.tsx';

export function showLearnOnJobsPage(): void {
  JOBS_PAGE_PANELS.LearnMyJobPanel = LearnMyJobPanel;
}
