import { checkWorlds } from './run';

checkWorlds('laag', 'stad');
