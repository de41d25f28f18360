// What belongs to the local API in the data folder. Both hold secrets: no tool and no export may read them.

/** The user's provider settings and keys. */
export const SERVER_ENV_FILE = 'server.env';
export const LOCAL_API_FOLDER = 'local-api';
