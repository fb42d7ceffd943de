/** After a podium the next circuit is one press away. */
import { vrijeRit } from '../../career/career';
import { CARR_ORDE, circuitSlot, STUNT_ORDE } from '../../career/unlock';
import { changeSettings } from '../../core/base/settings';
import { __t, gkT } from '../../core/base/text';
import { skipFilm } from '../../films/flyover';
import { bootRace } from '../../race/boot';
import { state } from '../../race/model/state';
import type { RaceResult } from '../../race/rules/finish';
import { CIRCUITS, circuitById } from '../../track/model/circuits';
import { mustFind } from '../base/dom';
import { fitResult } from '../base/resultfit';

/** The circuit to race after another: the next open one in its own order. */
function gkVolgendCircuit(id: string): string | null {
  const { soort } = circuitById(id);
  const order =
    soort === 'stad'
      ? CIRCUITS.filter((c) => c.soort === 'stad').map((c) => c.id)
      : soort === 'stunt'
        ? STUNT_ORDE()
        : CARR_ORDE;
  const at = order.indexOf(id);
  const rest = [...order.slice(at + 1), ...order.slice(0, at + 1)];
  return (
    rest.find((next) => circuitSlot(next) === null && (soort !== 'stad' || next !== id)) ?? null
  );
}

/** Offers the next race, where the place earned it. */
export function gkVolgendeKnop({ race, gehaald, positie }: RaceResult): void {
  const button = mustFind('btn-volgende');
  const earned = gehaald && (race.kind.has.medals || positie <= 3) && vrijeRit();
  const next = earned ? gkVolgendCircuit(race.circuitDef.id) : null;
  button.hidden = next === null;
  mustFind('btn-opnieuw').className = next ? 'btn ghost' : 'btn plaat';
  if (!next) return;
  const [title, name] = [...button.children];
  title.textContent = `${gkT('Volgende race', 'Next race', 'Nächstes Rennen', 'Siguiente carrera')} ›`;
  name.textContent = __t(circuitById(next).naam);
}

export function startResult(): void {
  mustFind('btn-volgende').addEventListener('click', () => {
    const next = state && gkVolgendCircuit(state.circuitDef.id);
    if (!next) return;
    skipFilm();
    changeSettings({ circuit: next });
    void bootRace(next);
  });
  window.addEventListener('resize', fitResult);
}
