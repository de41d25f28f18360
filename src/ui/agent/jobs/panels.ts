// Panels that later features add to the Jobs page. A place without a row stays empty.
import type { ComponentType } from 'react';

/** "LearnMyJobPanel" stands above the composer. */
export const JOBS_PAGE_PANELS: Partial<Record<'LearnMyJobPanel', ComponentType>> = {};
