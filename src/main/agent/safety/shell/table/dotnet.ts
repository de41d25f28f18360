// What PowerShell may ask of .NET. A type, a member or a method that is not here asks. All in lower case, without "system.".
import { wordSet } from '../../../../../shared/text/word-sets.ts';

const ANY = /^/;

/** The members of a type, with what their words are: nothing that matters, or places that it sees or reads. */
const ROWS: readonly (readonly [types: string, members: RegExp, places?: 'sees' | 'reads'])[] = [
  [
    'math datetime datetimeoffset timespan timezoneinfo string convert int int32 int64 long double decimal char guid bitconverter',
    ANY,
  ],
  [
    'environment',
    /^(?:getfolderpath|machinename|username|userdomainname|osversion|version|is64bit\w+|processorcount|currentdirectory|systemdirectory|tickcount(?:64)?|newline)$/,
  ],
  [
    'io.path',
    /^(?:combine|join|getfilename(?:withoutextension)?|getextension|getdirectoryname|changeextension)$/,
  ],
  ['io.file', /^(?:exists|get(?:last|creation)\w+)$/, 'sees'],
  ['io.file', /^readall(?:text|lines)$/, 'reads'],
  ['io.directory', /^(?:exists|get(?:files|directories))$/, 'sees'],
  ['io.driveinfo', /^getdrives$/],
  ['io.compression.zipfile', /^openread$/, 'reads'],
  ['drawing.image', /^fromfile$/, 'reads'],
  ['regex', /^(?:ismatch|match|matches|replace|split|escape)$/],
  ['text.encoding', /^(?:utf8|unicode|ascii|default)$/],
  ['globalization.cultureinfo', /^(?:current\w+|invariantculture)$/],
  ['console', /^(?:outputencoding|windowwidth)$/],
  // Whether a program such as PowerPoint is there. It is not started.
  ['type', /^gettypefromprogid$/],
  [
    'windows.forms.systeminformation windows.forms.screen',
    /^(?:powerstatus|allscreens|primaryscreen|virtualscreen)$/,
  ],
  ['security.principal.windowsidentity', /^getcurrent$/],
  ['drawing.printing.printersettings', /^installedprinters$/],
  ['gc', /^getgcmemoryinfo$/],
  ['net.networkinformation.networkinterface', /^getallnetworkinterfaces$/],
];

/** Null where a type has no such member here. */
export function memberOf(type: string, name: string): { places?: 'sees' | 'reads' } | null {
  const row = ROWS.find(([types, members]) => types.split(' ').includes(type) && members.test(name));
  return row ? { places: row[2] } : null;
}

/** A cast runs a constructor, and that of a stream empties a file. These only hold a value. */
export const VALUE_TYPES = wordSet(`
  int int16 int32 int64 uint32 uint64 long byte double float single decimal bool boolean char array hashtable ordered pscustomobject
  psobject regex version guid xml object string datetime timespan switch void collections.arraylist
  security.principal.windowsprincipal security.principal.windowsbuiltinrole`);

/** Whatever has a method of these names, it changes nothing by it. */
export const METHODS = wordSet(`
  tostring trim trimstart trimend tolower toupper split substring contains startswith endswith indexof lastindexof padleft padright
  equals compareto gettype getenumerator adddays addhours addminutes addmonths addseconds addyears subtract tolocaltime touniversaltime
  toshortdatestring toshorttimestring tolongdatestring totitlecase dispose containskey isinrole getstring getbytes getentry readtoend
  close items getdetailsof`);
/** Only a text gives another text by these. Of a file, they replace it. */
export const TEXT_METHODS = wordSet('replace insert remove');

/** What the methods of .NET's files do with the places that they are given first. */
export const FILE_METHODS = new Map(
  Object.entries({
    'io.file.writealltext': 'writes',
    'io.file.writealllines': 'writes',
    'io.file.writeallbytes': 'writes',
    'io.file.appendalltext': 'adds',
    'io.file.appendalllines': 'adds',
    'io.file.delete': 'deletes',
    'io.directory.delete': 'deletes',
    'io.directory.createdirectory': 'makes',
    'io.file.copy': 'copy',
    'io.file.move': 'move',
    'io.directory.move': 'move',
  } as const),
);
