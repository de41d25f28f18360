// Why a coding job ended, or stands, as it does, for the page.
export { CODING_REASONS as default } from '../../../shared/agent/tasks/coding-reasons.ts';
