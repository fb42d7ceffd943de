import { checkWorlds } from './run';

checkWorlds('hoog', 'straat', 'wereld');
