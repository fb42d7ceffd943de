/*
 * Checks three helpers of the account window by tables and sample errors: the strength of a
 * password, the shape of a mail address and the words shown for a failure.
 */
import { expect, it } from 'vitest';
import { setTranslator } from '../../src/core/base/text';
import { AuthError } from '../../src/online/session';
import { strength } from '../../src/ui/account/password';
import { isEmail } from '../../src/ui/account/views';
import { failureText } from '../../src/ui/account/window';

it.each([
  ['', 0],
  ['Aa1!', 1],
  ['abcdefgh', 2],
  ['Abcdefg1', 3],
  ['Abcdefghij1!', 4],
])('calls the password %j %i strong', (password, level) => {
  // Length outweighs variety: four characters of four kinds reach only 1, eight small letters 2,
  // and 4 is shown for twelve characters of all kinds.
  expect(strength(password)).toBe(level);
});

it.each([
  ['a@b.c', true],
  ['noa.de-vries+1@mail.example.com', true],
  ['noa@example', false],
  ['noa@.example', false],
  ['noa@example.', false],
  ['noa@home@example.com', false],
  ['noa b@example.com', false],
])('takes %j as a mail address: %s', (email, good) => {
  expect(isEmail(email)).toBe(good);
});

it('tells of a failure what the player can do about it', () => {
  setTranslator((text) => text, 'en');
  const refusal = (reply: object) => failureText(new AuthError(400, { ...reply }));
  const told = [
    failureText(new TypeError('Failed to fetch')),
    failureText(new AuthError(502, {})),
    refusal({ error_code: 'invalid_credentials', msg: 'Invalid login credentials' }),
    refusal({ error_description: 'E-mail NOT CONFIRMED' }),
    refusal({ code: 'over_request_rate_limit', msg: 'Request rate limit reached' }),
    refusal({ msg: 'Something else' }),
  ];
  // Only the first sentence is compared. An empty 502 reads the same as a failed fetch, letter
  // case does not matter, and an unknown refusal shows its own message.
  expect(told.map((text) => text.split('.')[0])).toEqual([
    'No connection to the server',
    'No connection to the server',
    'Wrong e-mail or password',
    'Your e-mail is not confirmed yet',
    'Too many attempts',
    'Something else',
  ]);
  // The translator is shared by the whole module, so the language is set to 'nl' again.
  setTranslator((text) => text, 'nl');
});
