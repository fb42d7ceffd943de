/** What a tuning stage does, in one line. */
import { __t } from '../core/base/text';
import type { TuningEffect, TuningPart } from '../data/tuning';
import { tnGetal, tnT } from './texts';

/** Grip of a stock car as a factor: the shares that are shown are shares of it. */
const STOCK_GRIP = 0.94;
const STOCK_BRAKE = 0.9;

const percent = (share: number): number => Math.round(share * 100);
const plus = (n: number): string => (n >= 0 ? `+${n}` : String(n));

/** What the nth stage of a part adds to the one before it, such as "+20 pk". */
export function tnEffectTekst(part: TuningPart, n: number): string {
  const now = part.stappen[n - 1];
  if (!now) return '';
  const before = part.stappen[n - 2];
  const was = (field: keyof TuningEffect): number => before?.[field] ?? 0;
  // Sums of shares carry the dust of their fractions.
  const more = (field: keyof TuningEffect): number =>
    Math.round(((now[field] ?? 0) - was(field)) * 1e6) / 1e6;
  const out: string[] = [];
  const when = (holds: boolean | number, text: () => string): void => {
    if (holds) out.push(text());
  };

  when(more('pk'), () => `+${more('pk')} ${__t('pk')}`);
  when(more('acc'), () => `+${percent(more('acc'))}% ${tnT('optrekken')}`);
  when(more('grip'), () => {
    const wet = plus(percent(more('regen') / STOCK_GRIP));
    return `+${percent(more('grip') / STOCK_GRIP)}% ${tnT('bochtgrip')} (${tnT('regen')} ${wet}%)`;
  });
  when(more('vgrip'), () => {
    const share = Math.round((more('vgrip') / STOCK_GRIP) * 1000) / 10;
    return `+${tnGetal(share)}% ${tnT('bochtgrip')}`;
  });
  when(more('kerb') > 0, () => tnT('rustiger over de kerbs'));
  when(more('rem'), () => {
    const share = more('rem') / (STOCK_BRAKE + (now.rem ?? 0));
    return `−${percent(share)}% ${tnT('remweg')}`;
  });
  when(more('kg'), () => `−${more('kg')} kg`);
  when(more('nduur'), () => tnT('boost langer'));
  when(more('nkracht'), () => tnT('boost sterker'));
  when(more('nextra'), () => tnT('boost extra'));
  when(more('lsd1') > 0, () => tnT('makkelijker driften'));
  when(more('lsd2') > 0, () => tnT('sneller de bocht uit'));
  when(more('aero'), () => tnT('grip bij hoge snelheid'));
  when(more('top') < 0, () => `−1% ${tnT('topsnelheid')}`);
  when(more('top') > 0, () => `${tnT('topsnelheid')} ✓`);
  when(now.lag ?? 0, () => tnT('turbo-lag onder 80 km/u'));
  when(now.knal ?? 0, () => tnT('knalt bij gas los'));
  return out.join(' · ');
}
