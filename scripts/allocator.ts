/**
 * Linux' C library keeps as much freed memory for itself as the largest block that was ever freed: 25 MB after a start.
 * With a limit that is set, larger blocks are given back at once, as on Windows.
 */
export const ALLOCATOR = { MALLOC_MMAP_THRESHOLD_: String(1024 ** 2) };
