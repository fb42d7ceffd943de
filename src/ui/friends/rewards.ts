/** What friends bring the player: the celebration, and what is promised before. */

import { gk154, gk154Zet } from '../../career/firststeps';
import {
  type FriendReward,
  gkBelRegels,
  gkGeefBeloning,
  gkVolgendeMijlpaal,
  wearRewards,
} from '../../career/friendreward';
import { gkT } from '../../core/base/text';
import { accounts } from '../../online/accounts';
import { someFriend } from '../../online/friendcode';
import { gkBeloningenOphalen, gkVriendenAantal, type ServerReward } from '../../online/rides';
import { geluid } from '../../sound/sound';
import { showOnTop } from '../account/toast';
import { el, make, makeButton } from '../base/dom';
import { currentMenu, redrawPanel } from '../base/menu';
import { menuHasPage, screenVisible } from '../base/screens';
import { tekenCarriereKaart } from '../result/reward';

/**
 * Paid once, by gkDeelBeloning on the first invite. The amounts are also written out in the texts
 * of gkBelUitlegHtml and rewardInShort, so a change here has to be made there too, in each
 * language.
 */
const FIRST: FriendReward = { tokens: 250, gems: 1, items: [] };
/**
 * Paid on later days. The toast in gkDeelBeloning and the line in gkBelUitlegHtml name the 50
 * tokens as fixed text and don't follow this value.
 */
const DAILY: FriendReward = { tokens: 50, gems: 0, items: [] };
/** A line of text stays so long; the next celebration waits so long after the last (ms). */
const LINE_STAYS = 4200;
const BETWEEN = 250;
/** Rewards are fetched after the start, a sign-in and a race, and again and again in the menu (ms). */
const FETCH = { start: 6000, account: 1500, race: 4000, menu: 90_000 };

/**
 * What one card shows. With an empty note the card gets no paragraph under its list.
 */
interface Celebration {
  title: string;
  reward: FriendReward;
  note: string;
}

/**
 * Cards not shown yet, oldest first. They live in memory only, so a reload drops them;
 * gkDeelBeloning has paid before it queues, so its card only tells of the reward.
 */
const waiting: Celebration[] = [];

/** Shows the next celebration when the player is free for it: never over a race or a film. */
export function gkFeestVolgende(): void {
  // Returns before anything is taken from the queue, so no card is lost. An open card calls this
  // again once it has closed; when the screen was the reason, the card waits until gkFeest or
  // another caller tries again.
  if (!menuHasPage() || el('gk-beloning')) return;
  const next = waiting.shift();
  if (!next) return;
  const { title, reward, note } = next;
  const { items } = reward;
  const card = make(
    'dialog',
    { id: 'gk-beloning', klasse: 'kaart', attr: { 'aria-labelledby': 'gk-beloning-kop' } },
    make('div', { klasse: 'fe-teken', tekst: '🎉', attr: { 'aria-hidden': 'true' } }),
    make('h2', { id: 'gk-beloning-kop', tekst: title }),
    make('ul', {}, ...gkBelRegels(reward).map((tekst) => make('li', { tekst }))),
    note && make('p', { tekst: note }),
    make(
      'div',
      { klasse: 'vd-knoppen' },
      items.length > 0 &&
        makeButton({
          klasse: 'btn ghost',
          tekst: gkT(
            'Meteen op je auto',
            'Put it on my car',
            'Gleich ans Auto',
            'Ponerlo en mi coche',
          ),
          // Closing goes through the dialog itself, so the close handler below runs here as it
          // does for the other button, and the queue goes on.
          onClick: () => {
            wearRewards(items);
            card.close();
          },
        }),
      makeButton({
        klasse: 'btn plaat',
        tekst: gkT('Top!', 'Awesome!', 'Super!', '¡Genial!'),
        onClick: () => card.close(),
      }),
    ),
  );
  // Both buttons and the Escape key end in this event, so the clearing up hangs here and not on
  // the buttons. The removal has to come first: as long as an element with this id exists,
  // gkFeestVolgende shows nothing.
  card.addEventListener('close', () => {
    card.remove();
    // The screen is judged anew after the pause, so a player who has left the menu by then isn't
    // disturbed.
    setTimeout(gkFeestVolgende, BETWEEN);
  });
  // The append comes first because showModal throws on a dialog that isn't in the document.
  document.body.append(card);
  card.showModal();
  geluid.ui('koop');
}

/**
 * Queues a card at the back and tries to show one. When three rewards arrive together, the first
 * call opens its card, and the other two find it open and only queue; they follow one by one, in
 * the order they came.
 */
function gkFeest(title: string, reward: FriendReward, note: string): void {
  waiting.push({ title, reward, note });
  // The start screen is drawn again before the card opens over it. gkDeelBeloning has paid by
  // then, so the redraw works with the reward counted in.
  if (screenVisible('scr-start')) {
    tekenCarriereKaart();
    redrawPanel();
  }
  gkFeestVolgende();
}

/** Pays for a friend who was invited for the first time: once much, then a little every day. */
export function gkDeelBeloning(): void {
  // This is the UTC day, not the player's own: at two hours ahead of UTC, a new day begins here at
  // 02:00 local time.
  const today = new Date().toISOString().slice(0, 10);
  const { deelEerst, deelDag } = gk154();
  // Someone who never had the first reward passes, whatever deelDag holds. So the first friend
  // brings 250 tokens and a gem, a second on the same day nothing, and one on the next day 50
  // tokens.
  if (deelEerst && deelDag === today) return;
  // Written ahead of both branches, so the first reward uses up its day as well.
  gk154Zet('deelDag', today);
  if (deelEerst) {
    gkGeefBeloning(DAILY);
    const line = make('p', {
      klasse: 'vd-toast',
      tekst: `🤝 ${gkT(
        '+50 tokens voor je uitdaging van vandaag',
        '+50 tokens for today’s challenge',
        '+50 Tokens für die heutige Herausforderung',
        '+50 tokens por el reto de hoy',
      )}`,
      attr: { role: 'status' },
    });
    // The daily reward gets a line that goes away by itself. It doesn't enter the queue, so it
    // neither waits for a card nor holds one back.
    showOnTop(line);
    setTimeout(() => line.remove(), LINE_STAYS);
    return;
  }
  // This mark turns the large reward off from now on. rewardInShort reads it too, to know whether
  // the first invite can still be promised.
  gk154Zet('deelEerst', 1);
  gkGeefBeloning(FIRST);
  gkFeest(
    gkT(
      'Je eerste uitdaging!',
      'Your first challenge!',
      'Deine erste Herausforderung!',
      '¡Tu primer reto!',
    ),
    FIRST,
    accounts
      ? gkT(
          'Rijdt je vriend hem ook echt? Dan krijg jij 500 tokens en 3 gems, en hij 250 tokens. Daarvoor heb je allebei een account nodig.',
          'Does your friend actually race it? Then you get 500 tokens and 3 gems, and they get 250 tokens. You both need an account for that.',
          'Fährt dein Freund sie wirklich? Dann bekommst du 500 Tokens und 3 Gems, er 250 Tokens. Ihr braucht beide ein Konto.',
          'Si tu amigo la corre: tú 500 tokens y 3 gemas, él 250. Los dos necesitáis una cuenta.',
        )
      : '',
  );
}

/** What came from the server. */
function celebrate(reward: ServerReward): void {
  // The kind only picks the title and the note. One that isn't known here still gets a card, with
  // a general title and no note, so its reward doesn't pass unseen.
  const { soort, vriend, aantal } = reward;
  if (soort === 'vriend_rit') {
    const name = vriend || someFriend();
    const friends = gkT(
      'Vrienden die je uitdaging reden: ',
      'Friends who raced your challenge: ',
      'Freunde, die gefahren sind: ',
      'Amigos que corrieron tu reto: ',
    );
    // The count goes into the note twice: as the number of friends so far, and to look up the
    // milestone that comes next.
    gkFeest(
      gkT(
        `${name} heeft je uitdaging gereden!`,
        `${name} raced your challenge!`,
        `${name} ist deine Herausforderung gefahren!`,
        `¡${name} corrió tu reto!`,
      ),
      reward,
      `${friends}${aantal}. ${gkVolgendeMijlpaal(aantal)}`,
    );
  } else if (soort === 'welkom_vriend') {
    gkFeest(
      gkT(
        'Welkom bij Grimmox Korvel 868!',
        'Welcome to Grimmox Korvel 868!',
        'Willkommen bei Grimmox Korvel 868!',
        '¡Bienvenido a Grimmox Korvel 868!',
      ),
      reward,
      gkT(
        'Een cadeautje omdat je via een vriend kwam. Daag zelf ook vrienden uit voor nog meer tokens.',
        'A gift because you came through a friend. Challenge friends yourself for even more tokens.',
        'Ein Geschenk, weil du über einen Freund kamst. Fordere selbst Freunde heraus für noch mehr Tokens.',
        'Un regalo por venir con un amigo. Reta tú también y gana más tokens.',
      ),
    );
  } else gkFeest(gkT('Beloning!', 'Reward!', 'Belohnung!', '¡Premio!'), reward, '');
}

/**
 * The account seen at the last call of fetchForAccount; undefined when nobody was signed in then.
 */
let fetchedFor: string | undefined;

/** Somebody else is signed in: fetches what waits for them. */
export function fetchForAccount(): void {
  const id = accounts?.id();
  // Repeated calls for one account fetch once. A call while signed out stores undefined, so the
  // same account fetches again when it returns: the calls A, A, nobody, A plan two fetches, at the
  // first and the last.
  if (id && id !== fetchedFor) setTimeout(fetchRewards, FETCH.account);
  fetchedFor = id;
}

/**
 * The outcome is dropped, so callers and timers learn nothing of it; what arrives is shown through
 * celebrate.
 */
export const fetchRewards = (): void => void gkBeloningenOphalen(celebrate);
export const fetchAfterRace = (): void => void setTimeout(fetchRewards, FETCH.race);

/**
 * To be called once: each call starts another interval, and nothing here stops one.
 */
export function startRewards(): void {
  setTimeout(fetchRewards, FETCH.start);
  setInterval(() => {
    // Asked at each tick, so a hidden tab or another screen skips that round, and the next chance
    // comes 90 seconds later.
    if (!document.hidden && screenVisible('scr-start') && currentMenu() === 'hoofd') fetchRewards();
  }, FETCH.menu);
}

/** What challenges bring; without accounts only invites pay. */
export function gkBelUitlegHtml(): HTMLElement {
  // The first line stands in any case, because gkDeelBeloning pays without asking for an account.
  // What depends on a friend's race is added only where accounts exist.
  const lines = [
    gkT(
      'Eerste uitnodiging: 250 🪙 en 1 💎, daarna elke dag 50 🪙 voor een nieuwe vriend',
      'First invite: 250 🪙 and 1 💎, then 50 🪙 a day for a new friend',
      'Erste Einladung: 250 🪙 und 1 💎, danach täglich 50 🪙 für einen neuen Freund',
      'Primera invitación: 250 🪙 y 1 💎, luego 50 🪙 al día por un amigo nuevo',
    ),
  ];
  // Made ahead of its text, because the number of friends may arrive after the section has been
  // returned. It's then appended to this same element.
  const foot = make('small');
  if (accounts) {
    lines.push(
      gkT(
        'Rijdt je vriend hem: 500 🪙 en 3 💎 voor jou, 250 🪙 voor je vriend',
        'Your friend races it: 500 🪙 and 3 💎 for you, 250 🪙 for your friend',
        'Fährt dein Freund: 500 🪙 und 3 💎 für dich, 250 🪙 für ihn',
        'Si la corre: 500 🪙 y 3 💎 para ti, 250 🪙 para él',
      ),
      gkT(
        'Alleen te verdienen: 1 vriend Uitdager-vlam, 5 vrienden Vuurvelgen, 10 vrienden kenteken 868 + Hellevuur',
        'Only earnable: 1 friend Challenger flame, 5 friends Fire rims, 10 friends 868 plate + Hellfire glow',
        'Nur zu verdienen: 1 Freund Flamme, 5 Freunde Feuerfelgen, 10 Freunde Kennzeichen 868 + Höllenglut',
        'Solo ganables: 1 amigo llama, 5 amigos llantas de fuego, 10 amigos matrícula 868 + brillo infernal',
      ),
    );
    if (accounts.signedIn()) {
      const raced = gkT(
        'Vrienden die al reden: ',
        'Friends who raced: ',
        'Freunde gefahren: ',
        'Amigos que corrieron: ',
      );
      // Nobody waits for the number, so the section appears at once. If the call fails the foot
      // stays empty, and the empty second handler keeps the rejection from being reported as
      // unhandled.
      gkVriendenAantal().then(
        (n) => foot.append(`${raced}${n}. ${gkVolgendeMijlpaal(n)}`),
        () => {},
      );
    } else
      foot.append(
        gkT(
          'Voor de beloning als je vriend rijdt heb je allebei een account nodig.',
          'For the reward when your friend races you both need an account.',
          'Dafür braucht ihr beide ein Konto.',
          'Para eso los dos necesitáis una cuenta.',
        ),
      );
  }
  return make(
    'section',
    { klasse: 'gk-bel' },
    make('b', {
      tekst: `🎁 ${gkT('Wat levert het op?', 'What do you get?', 'Was bringt es?', '¿Qué ganas?')}`,
    }),
    make('ul', {}, ...lines.map((tekst) => make('li', { tekst }))),
    foot,
  );
}

/** The same in one line, for the card that suggests a friend; null when nothing is to be had. */
export function rewardInShort(): string | null {
  const first = !gk154().deelEerst;
  // Of the four cases only one gives null: no accounts, and the first invite already paid. With
  // accounts a friend's race can still be promised.
  if (!accounts)
    return first
      ? gkT(
          'Eerste uitnodiging: 250 🪙 en 1 💎.',
          'First invite: 250 🪙 and 1 💎.',
          'Erste Einladung: 250 🪙 und 1 💎.',
          'Primera invitación: 250 🪙 y 1 💎.',
        )
      : null;
  return first
    ? gkT(
        'Eerste keer: 250 🪙 en 1 💎. Rijdt je vriend hem: nog eens 500 🪙 en 3 💎.',
        'First time: 250 🪙 and 1 💎. If your friend races it: another 500 🪙 and 3 💎.',
        'Erstes Mal: 250 🪙 und 1 💎. Fährt er: 500 🪙 und 3 💎.',
        'Primera vez: 250 🪙 y 1 💎. Si la corre: 500 🪙 y 3 💎.',
      )
    : gkT(
        'Rijdt je vriend hem: 500 🪙 en 3 💎 voor jou.',
        'If your friend races it: 500 🪙 and 3 💎 for you.',
        'Fährt er: 500 🪙 und 3 💎 für dich.',
        'Si la corre: 500 🪙 y 3 💎 para ti.',
      );
}
