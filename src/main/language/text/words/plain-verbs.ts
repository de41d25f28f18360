// Verbs whose plain form is hardly ever a noun or an adjective. Behind a noun they are its verb: "the customer want", but
// not "the customer call".
import { wordSet } from '../../../../shared/text/word-sets.ts';

export const PLAIN_VERBS = wordSet(`
  accept accompany accuse achieve acknowledge activate add adjust admit adopt affect afford agree allow alter analyze announce
  apologize appear apply appreciate approve argue arrange arrive ask assemble assist assume attend attract avoid become begin
  behave believe belong betray borrow bother breathe bring buy cancel carry celebrate choose come communicate compare compete
  complain confess confirm confuse consider consult contain continue contribute convince create decide declare
  defend define deliver demonstrate deny depend describe deserve destroy determine develop disagree disappear disappoint
  discover discuss dismiss disturb earn eat eliminate employ encourage enjoy ensure enter entertain examine exist
  expand expect explain explore expose extend fail feel forget gather get give go grow happen hear hesitate 
  identify imagine impress improve include indicate inform insist inspire intend interrupt introduce invent invest
  investigate invite justify keep know learn lend like listen live locate lose maintain make manage marry mean
  misunderstand negotiate notify observe obtain occur operate organize overcome own participate perform persuade
  possess postpone pour predict prefer prepare preserve pretend prevent proceed pronounce propose protect prove provide
  publish pursue qualify react receive recognize recommend recover reduce refer reflect refuse relate remain remember remind
  remove replace represent require resist resolve respond reveal satisfy say see seek seem select sell send settle
  sing sit solve speak spend steal succeed suffer suggest survive take teach tell tend think tolerate understand vanish
  verify wander want warn withdraw `);
