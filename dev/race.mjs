// Pictures of real races on any circuit, also a locked one:
//   node dev/race.mjs --out /tmp/r.png kust:300 gp-spa:900 ...
// Each entry is a circuit and how far the player has driven (m); one picture per entry, put side by
// side. --kwaliteit laag|middel|hoog, --size 1280x720, --camera chase|dicht|...,
// --weer regen, --taal de, --touch 44 (a phone; its notch takes so many pixels at both sides).
// In place of metres: "kaart" is the start card, "start" the grid at green.
import { enterRace, readOptions, takePictures } from './page/pictures.mjs';
import { atStart, driveTo } from './page/racepage.mjs';

const asked = readOptions('/tmp/races.png', {
  kwaliteit: { type: 'string', default: 'hoog' },
  size: { type: 'string', default: '1280x720' },
});
await takePictures(asked, async (page, entry) => {
  const [id, meters = '0'] = entry.split(':');
  await enterRace(page, id, asked.options);
  if (Number.isNaN(Number(meters))) await atStart(page, meters);
  else await driveTo(page, Number(meters), asked.options.weer === 'regen' ? 28 : 12);
});
