// What became of an item that was pasted onto a request.

export type PastedFile = { ok: true; path: string } | { ok: false; error: string };
