import { checkWorlds } from './run';

checkWorlds('middel', 'straat', 'wereld');
