// The kinds of file that hold passwords and keys, known by their names.
import { wordSet } from '../../../shared/text/word-sets.ts';
import type { NormalisedPath } from './normalise-path.ts';

interface SecretRule {
  category: string;
  /** Any segment of the path. */
  folders?: ReadonlySet<string>;
  extensions?: ReadonlySet<string>;
  names?: ReadonlySet<string>;
  namePattern?: RegExp;
  /** Where names that mean nothing by themselves hold keys. In lower case, with backslashes. */
  place?: RegExp;
}

/** A program's text may be named after what it deals with: "credentials.ts". */
const PROGRAM_TEXT = wordSet(
  '.ts .tsx .js .jsx .mjs .cjs .py .go .rs .java .kt .swift .c .h .cc .cpp .hpp .cs .rb .php .vue .svelte .css',
);
/** These write about keys, too. */
const SOURCE_CODE = new Set([...PROGRAM_TEXT, '.html', '.md', '.sql', '.snap']);

const SECRET_RULES: readonly SecretRule[] = [
  {
    category: 'an environment file, which is where projects keep their secrets',
    extensions: wordSet('.env'),
    namePattern: /^\.env(?:\.|rc$|$)/,
  },
  {
    category: 'a key or credential store',
    folders:
      wordSet(`.ssh .aws .gnupg .gpg .azure .kube .docker .password-store gcloud keyrings .electrum .bitcoin .litecoin
      .ethereum .exodus .monero .zcash .dogecoin .wallets`),
    extensions: wordSet('.pem .key .pfx .p12 .ppk .jks .keystore .asc .gpg .seco .kwallet'),
    names:
      wordSet(`.netrc _netrc .npmrc .pypirc .pgpass pgpass.conf .my.cnf .mylogin.cnf .s3cfg .boto .vault-token
      .htpasswd rclone.conf wallet.dat id_rsa id_dsa id_ecdsa id_ed25519 id_ecdsa_sk id_ed25519_sk
      service-account.json`),
    // A copy of a key is one, but its public half is not.
    namePattern: /(?:^|[._-])credentials?(?:[._-]|$)|^id_(?:rsa|dsa|ecdsa|ed25519)(?!.*\.pub$)\b/,
    // Windows' own stores, GitHub's command line, and wallets.
    place:
      /\\microsoft\\(?:credentials|crypto|protect|vault)(?:\\|$)|\\(?:gh|github cli)\\hosts\.yml$|\\(?:appdata\\(?:roaming|local)|\.config|application support)\\(?:electrum|exodus|bitcoin|ethereum|solana|litecoin|atomic|ledger live|sparrow|wasabi)(?:\\|$)/,
  },
  {
    category: "a password manager's vault",
    folders: wordSet('1password bitwarden lastpass keepass dashlane nordpass enpass keeper'),
    extensions: wordSet('.kdbx .kdb .opvault .agilekeychain .1pif .psafe3 .keychain'),
  },
  {
    category: 'a browser profile database, which holds saved logins and cookies',
    names: new Set([
      'login data',
      'login data for account',
      'web data',
      'local state',
      ...wordSet('logins.json key3.db key4.db cert9.db signons.sqlite ffprofile.ini'),
      ...wordSet('cookies cookies.sqlite cookies.db cookies-journal cookies-wal'),
    ]),
  },
];

/** Where people and projects write down passwords, and what was typed in a terminal. */
const PRIVATE_NAMES =
  /^(?:(?:[\w-]+[._-])?(?:secrets?|passwords?|passwörter|logins?)(?:[._-][\w-]+)*\.(?:ya?ml|json|toml|ini|txt|csv|xml|properties|conf|xlsx?|docx?|odt|md|tfvars)|(?:[\w-]+[._ -])?(?:recovery|backup|api|access)[._ -]?(?:codes?|keys?|tokens?)\.(?:txt|csv|json|md|docx?|pdf)|(?:auth|tokens?)\.json|cookies\.txt|(?:bitwarden|lastpass|1password|dashlane|keepass|nordpass|proton)[\w -]*(?:export|vault|passwords?)[\w -]*\.\w+|sitemanager\.xml|winscp\.ini|wpa_supplicant\.conf|kubeconfig|.*\.1pux|.*\.tfvars|.*\.tfstate(?:\.backup)?|wp-config\.php|database\.ya?ml|\.\w+_history|fish_history|consolehost_history\.txt|\.viminfo|كلمات (?:ال)?(?:سر|مرور).*)$/;

export function isPrivateByName({ base }: NormalisedPath): boolean {
  return PRIVATE_NAMES.test(base);
}

/** "secret-garden.md", "password-policy.docx": the name tells of something else, and what is written there decides. */
const TELLS_OF_MORE = /(?:^|[._-])(?:secret|password|login)[._-]\p{L}[^.]*\.(?:md|txt|docx|odt)$/u;

export const mayOnlyTellOf = ({ base }: NormalisedPath) => TELLS_OF_MORE.test(base);

/** In these a key is an example, or is written about. */
export const isSourceCode = ({ ext }: NormalisedPath) => SOURCE_CODE.has(ext);

export function secretCategory({ full, parts, base, ext }: NormalisedPath): string | undefined {
  return SECRET_RULES.find(
    ({ folders, extensions, names, namePattern, place }) =>
      names?.has(base) ||
      place?.test(full) ||
      extensions?.has(ext) ||
      (namePattern?.test(base) && !PROGRAM_TEXT.has(ext)) ||
      parts.some((part) => folders?.has(part)),
  )?.category;
}

const namesOf = (kind: 'folders' | 'names') => SECRET_RULES.flatMap((rule) => [...(rule[kind] ?? [])]);

/** As they are spelled in a folder of their own, for finding the files themselves. */
export const SECRET_FOLDERS: readonly string[] = namesOf('folders').filter((name) => name.startsWith('.'));
export const SECRET_NAMES: readonly string[] = ['.env', ...namesOf('names')];
