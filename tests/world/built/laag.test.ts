import { checkWorlds } from './run';

checkWorlds('laag', 'straat', 'gp', 'wereld');
