/** The browser's offer to install the page, from the moment it comes until it is taken. */

let GK164_PROMPT: BeforeInstallPromptEvent | null = null;

export const offer = (): BeforeInstallPromptEvent | null => GK164_PROMPT;

/** Takes over what the page has put aside, also before the game was there. */
export function takeOffer(): void {
  GK164_PROMPT = window.__gkInstallPrompt ?? GK164_PROMPT;
  window.__gkInstallPrompt = null;
}

export function dropOffer(): void {
  GK164_PROMPT = null;
}

/** Lets the browser ask; true once the player agreed. */
export async function acceptOffer(): Promise<boolean> {
  const asked = GK164_PROMPT;
  if (!asked) return false;
  await asked.prompt();
  const { outcome } = await asked.userChoice;
  if (outcome !== 'accepted') return false;
  dropOffer();
  return true;
}
