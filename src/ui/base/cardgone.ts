/** The screen that tells that the graphics card stays away: only a new page can ask for it again. */
import { bewaarKeuze } from '../../core/base/settings';
import { saveShared } from '../../core/base/shared';
import { gkT } from '../../core/base/text';
import { endRace } from '../../race/rules/leave';
import { make, makeButton } from './dom';

let screen: HTMLDialogElement | null = null;

function reload(): void {
  // Or the page asks whether one wants to leave the race.
  endRace();
  location.reload();
}

/** Shows the screen, or takes it away when the card has come back after all. */
export function tellCardGone(gone: boolean): void {
  const old = screen;
  screen = null;
  old?.close();
  if (!gone) return;
  saveShared();
  bewaarKeuze();
  const dialog = make(
    'dialog',
    { klasse: 'kaart', attr: { 'aria-labelledby': 'gk-kaart-weg' } },
    make('h2', {
      id: 'gk-kaart-weg',
      tekst: gkT(
        'Het beeld is weg',
        'The picture is gone',
        'Das Bild ist weg',
        'Se ha perdido la imagen',
      ),
    }),
    make('p', {
      tekst: gkT(
        'Je toestel geeft de 3D-beelden niet meer terug. Alles wat je hebt verdiend is bewaard: laad de pagina opnieuw en je kunt verder racen.',
        'Your device doesn’t give the 3D graphics back. Everything you earned is saved: reload the page and you can race on.',
        'Dein Gerät gibt die 3D-Grafik nicht wieder frei. Alles, was du verdient hast, ist gespeichert: Lade die Seite neu, dann kannst du weiterfahren.',
        'Tu dispositivo no devuelve los gráficos 3D. Todo lo que has ganado está guardado: recarga la página y podrás seguir corriendo.',
      ),
    }),
    make(
      'div',
      { klasse: 'dlg-knoppen' },
      makeButton({
        klasse: 'btn plaat',
        tekst: gkT('Opnieuw laden', 'Reload', 'Neu laden', 'Recargar'),
        onClick: reload,
      }),
    ),
  );
  screen = dialog;
  // Its keys are its own, and Escape leads nowhere.
  dialog.addEventListener('keydown', (e) => e.stopPropagation());
  dialog.addEventListener('close', () => {
    if (screen === dialog) dialog.showModal();
    else dialog.remove();
  });
  document.body.append(dialog);
  dialog.showModal();
}
