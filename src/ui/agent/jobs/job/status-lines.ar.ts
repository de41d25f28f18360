// The lines that jobs write, for the pages that show them.
export { ARABIC_JOB_LINES as default } from '../../../../shared/jobs/status-lines.ts';
