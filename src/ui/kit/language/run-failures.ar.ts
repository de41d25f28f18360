import { RUN_FAILURES } from '../../../shared/agent/tasks/run-failures.ts';
import type { ArabicRows } from './phrase.ts';

export default RUN_FAILURES satisfies ArabicRows;
