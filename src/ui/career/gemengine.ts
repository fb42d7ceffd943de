/** The engine that gems buy: ten steps for each car. */
import { GK_EDEL_PK, GK_EDEL_PRIJS, gkEdel } from '../../career/gems';
import { engineName } from '../../career/guide';
import { pay } from '../../career/purchase';
import { ownValue } from '../../core/base/storage';
import { __t, gkT } from '../../core/base/text';
import { gkEdelKlank } from '../../sound/gemsound';
import { make, makeButton } from '../base/dom';
import { buyOnce, isQuiet, powerLeft } from '../garage/tuningchoice';

/**
 * Buys the next step for one car and tells whether that worked. The number of steps already bought
 * is also the index of the next price: after 3 steps, GK_EDEL_PRIJS[3] is the price of the fourth.
 * Beyond the last price there is nothing left to buy and the answer is false.
 */
async function gkEdelKoop(type: string): Promise<boolean> {
  const gems = gkEdel();
  const step = ownValue(gems.pk, type) ?? 0;
  const prijs = GK_EDEL_PRIJS[step];
  if (!prijs) return false;
  // The key carries the car and the number of the new step, so each step is a purchase of its own.
  const bought = await pay({
    sleutel: `edel:${type}-${step + 1}`,
    prijs,
    currency: 'gems',
    // The new number is set from the step read at the start instead of being raised by one, so
    // running this twice would not give two steps.
    give: () => {
      gems.pk[type] = step + 1;
    },
  });
  if (bought) gkEdelKlank(true);
  return bought;
}

export function gkEdelPaneel(type: string, short: boolean): HTMLElement {
  const { n, pk } = gkEdel();
  // A car without an entry has bought no steps yet and starts at the first price.
  const steps = ownValue(pk, type) ?? 0;
  const prijs = GK_EDEL_PRIJS[steps];
  const unit = __t('pk');
  // The button is also made when no price is left, but then it is not placed: the panel shows MAX
  // with the total instead, the number of steps times GK_EDEL_PK.
  const buy = makeButton({
    klasse: `btn plaat${isQuiet('edel') ? ' stil' : ''}`,
    attr: { 'data-k': 'edel' },
    tekst: `+${GK_EDEL_PK} ${unit} · ${prijs} 💎`,
    onClick: () => void buyOnce(() => gkEdelKoop(type)),
  });
  // A balance equal to the price is enough. The 0 stands in when there is no price, in which case
  // the button stays out of the panel anyway.
  buy.disabled = n < (prijs ?? 0);
  return make(
    'section',
    { klasse: `gk-edelmotor${short ? ' kort' : ''}` },
    make(
      'header',
      {},
      make('b', { tekst: `💎 ${engineName()}` }),
      make('span', { tekst: `${n} 💎` }),
    ),
    powerLeft('edel'),
    make(
      'div',
      { klasse: 'wp-pips', attr: { 'aria-hidden': 'true' } },
      ...GK_EDEL_PRIJS.map((_, k) => make('i', { klasse: k < steps ? 'aan' : '' })),
    ),
    prijs ? buy : make('em', { tekst: `MAX · +${steps * GK_EDEL_PK} ${unit}` }),
    !short &&
      make('p', {
        tekst: gkT(
          'Edelstenen verdien je met podiumplekken, een eerste podium op een circuit, nieuwe stuntmedailles en diamanten op de baan. Meer pk opent nieuwe circuits.',
          'Earn gems with podium finishes, a first podium on a track, new stunt medals and diamonds on the track. More hp opens new tracks.',
          'Edelsteine gibt es für Podiumsplätze, das erste Podium auf einer Strecke, neue Stuntmedaillen und Diamanten auf der Strecke. Mehr PS öffnet neue Strecken.',
          'Gana gemas con podios, un primer podio en un circuito, nuevas medallas de stunt y diamantes en la pista. Más CV abre nuevos circuitos.',
        ),
      }),
  );
}
