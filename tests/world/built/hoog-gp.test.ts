import { checkWorlds } from './run';

checkWorlds('hoog', 'gp');
