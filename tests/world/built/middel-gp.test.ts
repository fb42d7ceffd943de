import { checkWorlds } from './run';

checkWorlds('middel', 'gp');
