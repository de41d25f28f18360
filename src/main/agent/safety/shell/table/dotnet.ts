// What PowerShell may ask of .NET. A type, a member or a method that is not here asks. All in lower case, without "system.".
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import type { Does } from '../judge/line.ts';

/** The members of a type, and the role of the place that they are given first. */
const ROWS: readonly (readonly [types: string, members: RegExp, role: Does])[] = [
  [
    'math datetime datetimeoffset timespan timezoneinfo string convert int int32 int64 long double decimal char guid bitconverter',
    /^/,
    'says',
  ],
  [
    'environment',
    /^(?:getfolderpath|machinename|username|userdomainname|osversion|version|is64bit\w+|processorcount|currentdirectory|systemdirectory|tickcount(?:64)?|newline)$/,
    'says',
  ],
  [
    'io.path',
    /^(?:combine|join|getfilename(?:withoutextension)?|getextension|getdirectoryname|changeextension)$/,
    'says',
  ],
  ['regex', /^(?:ismatch|match|matches|replace|split|escape)$/, 'says'],
  ['text.encoding', /^(?:utf8|unicode|ascii|default)$/, 'says'],
  ['io.file io.directory', /^(?:exists|get(?:last|creation|files|directories)\w*)$/, 'tells'],
  ['io.file io.compression.zipfile drawing.image', /^(?:readall(?:text|lines)|openread|fromfile)$/, 'reads'],
  ['io.file', /^writeall/, 'writes'],
  ['io.file', /^appendall/, 'adds'],
  ['io.file io.directory', /^delete$/, 'deletes'],
  ['io.directory', /^createdirectory$/, 'makes'],
  ['io.file', /^copy$/, 'copy'],
  ['io.file io.directory', /^move$/, 'move'],
  ['io.compression.zipfile', /^createfromdirectory$/, 'join'],
  ['io.compression.zipfile', /^extracttodirectory$/, 'unpack'],
];

/** Undefined where a type has no such member here. */
export const roleOf = (type: string, name: string) =>
  ROWS.find(([types, members]) => types.split(' ').includes(type) && members.test(name))?.[2];

/** A cast runs a constructor, and that of a stream empties a file. These only hold a value. */
export const VALUE_TYPES = wordSet(`
  int int16 int32 int64 uint32 uint64 long byte double float single decimal bool boolean char array hashtable ordered pscustomobject
  psobject regex version guid xml object string datetime timespan switch void collections.arraylist`);

/** Whatever has a method of these names, it changes nothing by it. */
export const METHODS = wordSet(`
  tostring trim trimstart trimend tolower toupper split substring contains startswith endswith indexof lastindexof padleft padright
  equals compareto gettype getenumerator adddays addhours addminutes addmonths addseconds addyears subtract tolocaltime touniversaltime
  toshortdatestring toshorttimestring tolongdatestring totitlecase dispose containskey isinrole getstring getbytes getentry readtoend
  close items getdetailsof`);
/** Only a text gives another text by these. Of a file, they replace it. */
export const TEXT_METHODS = wordSet('replace insert remove');
/** Nothing has a method of these names. */
export const PROPERTIES =
  /^(?:name|fullname|basename|extension|length|directoryname|lastwritetime|creationtime|count|value|key|id|processname|path|displayname|status|title|version)$/i;
