/** The panels of missions and trophies. */
import {
  CHEST,
  chestReady,
  claimChest,
  claimMission,
  claimReeks,
  type MissionInfo,
  missiesVanVandaag,
  missionList,
  REEKS_BELONING,
  reeksStaat,
} from '../../career/missions';
import { tnGetal } from '../../career/texts';
import { claimTrofee, TROFEEEN, trofeeInfo } from '../../career/trophies';
import { __t } from '../../core/base/text';
import { coin, make, makeButton, redraw } from '../base/dom';
import { redrawPanel } from '../base/menu';

/**
 * The caller gives a goal above 0, as it is the divisor; 2 of 3 fills about 67%. The width isn't
 * capped here. Screen readers skip the bar because its callers write the same numbers as text.
 */
function bar(nu: number, doel: number): HTMLElement {
  const i = make('i');
  i.style.width = `${(100 * nu) / doel}%`;
  return make('span', { klasse: 'mi-balk', attr: { 'aria-hidden': 'true' } }, i);
}

/** The button that collects something: its worth, or that it was done. */
function collect(
  key: string,
  tokens: number,
  ready: boolean,
  done: boolean,
  claim: () => void,
): HTMLElement {
  const button = makeButton(
    {
      klasse: 'mi-haal',
      attr: { 'data-k': key },
      onClick: () => {
        // The claim goes first, so that the panel is drawn from the state it leaves behind. The
        // redraw then builds a new button, with the check mark if the claim succeeded.
        claim();
        redrawPanel();
      },
    },
    ...(done ? ['✓'] : [`+${tnGetal(tokens)} `, coin()]),
  );
  // What has been collected stays disabled even if it still counts as ready.
  button.disabled = !ready || done;
  return button;
}

/**
 * Missions and the day chest share this row. The state is a class name: 'gedaan' for collected,
 * 'klaar' for ready to collect, empty for still under way.
 */
const row = (
  icoon: string,
  tekst: string,
  nu: number,
  doel: number,
  button: HTMLElement,
  state: string,
): HTMLElement =>
  make(
    'div',
    { klasse: `mi-rij ${state}` },
    make('span', { klasse: 'mi-icoon', tekst: icoon, attr: { 'aria-hidden': 'true' } }),
    make(
      'div',
      {},
      make('b', { tekst }),
      make('small', { tekst: `${nu} / ${doel}` }),
      bar(nu, doel),
    ),
    button,
  );

/**
 * Collected is tested before ready, so a mission for which both hold is shown as collected.
 */
const missionRow = (m: MissionInfo): HTMLElement =>
  row(
    m.icoon,
    m.tekst,
    m.nu,
    m.doel,
    collect(m.id, m.tokens, m.klaar, m.geclaimd, () => claimMission(m.id)),
    m.geclaimd ? 'gedaan' : m.klaar ? 'klaar' : '',
  );

/**
 * Builds the whole panel anew from the present state; the buttons in it lead back here through
 * redrawPanel.
 */
export function tekenMissies(panel: HTMLElement): void {
  const { dag, kan, beloning } = reeksStaat();
  const day = missiesVanVandaag();
  // This counts missions that were collected, not those merely completed, so the bar of the chest
  // moves only when a reward is taken.
  const collected = day.geclaimd.length;
  const claim = makeButton({
    klasse: 'btn plaat',
    attr: { 'data-k': 'dag' },
    tekst: kan ? `${__t('Ophalen')}: +${beloning} 🪙` : `✓ ${__t('Morgen weer!')}`,
    onClick: () => {
      claimReeks();
      redrawPanel();
    },
  });
  claim.disabled = !kan;
  redraw(
    panel,
    make(
      'header',
      { klasse: 'mi-kop' },
      make('h3', { tekst: `🔥 ${__t('Dagbeloning')}` }),
      make('small', { tekst: `${__t('dag')} ${dag}/7` }),
    ),
    make(
      'ol',
      { klasse: 'mi-dagen' },
      ...REEKS_BELONING.map((tokens, k) => {
        // Days count from 1 and k from 0. With dag at 3 and the reward still open, days 1 and 2
        // are done and day 3 is the present one; once it can't be claimed any more, day 3 is done
        // too and no day is marked as present.
        const done = k + 1 < dag || (k + 1 === dag && !kan);
        const now = k + 1 === dag && kan;
        // The seventh day keeps its gift even when it is done; only its class changes then.
        return make(
          'li',
          { klasse: done ? 'gedaan' : now ? 'nu' : '' },
          make('small', { tekst: `${__t('Dag')} ${k + 1}` }),
          make('span', { tekst: k === 6 ? '🎁' : done ? '✓' : '🪙' }),
          make('b', { tekst: String(tokens) }),
        );
      }),
    ),
    claim,
    make(
      'header',
      { klasse: 'mi-kop' },
      make('h3', { tekst: `🎯 ${__t('Missies van vandaag')}` }),
      make('small', { tekst: __t('nieuw om middernacht') }),
    ),
    ...missionList().map(missionRow),
    row(
      '🧰',
      __t('Dagkist: haal alle 3 missies'),
      collected,
      day.lijst.length,
      collect('kist', CHEST, chestReady(), day.kist, claimChest),
      day.kist ? 'gedaan' : chestReady() ? 'klaar' : '',
    ),
  );
}

export function tekenTrofeeen(panel: HTMLElement): void {
  // The state of each trophy is read once, so the count in the heading and the cards below it
  // agree.
  const states = TROFEEEN.map((tr) => ({ tr, s: trofeeInfo(tr) }));
  // A trophy that is ready but not yet collected doesn't count here. Its card has the collect
  // button, while one still under way shows a bar with its numbers.
  const got = states.filter(({ s }) => s.gehaald).length;
  redraw(
    panel,
    make(
      'header',
      { klasse: 'mi-kop' },
      make('h3', { tekst: `🏆 ${__t('Jouw trofeeën')}` }),
      make('small', { tekst: `${got} / ${TROFEEEN.length}` }),
    ),
    make(
      'div',
      { klasse: 'tr-kaarten' },
      ...states.map(({ tr, s }) =>
        make(
          'article',
          { klasse: s.gehaald ? 'gehaald' : s.klaar ? 'klaar' : '' },
          make('span', { klasse: 'mi-icoon', tekst: tr.icoon, attr: { 'aria-hidden': 'true' } }),
          make('b', { tekst: tr.naam() }),
          make('small', { tekst: tr.wat() }),
          s.gehaald
            ? make('em', { tekst: `✓ ${__t('gehaald')}` })
            : s.klaar
              ? collect(tr.id, tr.tok, true, false, () => claimTrofee(tr.id))
              : make(
                  'div',
                  {},
                  bar(s.nu, tr.doel),
                  make('small', { tekst: `${tnGetal(s.nu)} / ${tnGetal(tr.doel)}` }),
                ),
        ),
      ),
    ),
  );
}
