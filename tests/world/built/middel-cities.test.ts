import { checkWorlds } from './run';

checkWorlds('middel', 'stad');
