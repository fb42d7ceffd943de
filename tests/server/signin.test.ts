import { expect, it } from 'vitest';
import { call, newPlayer, PASSWORD, restart, withServer } from './host';

withServer();

const signIn = (email: string, password: string, place = '') =>
  call(
    'auth/v1/token?grant_type=password',
    { email, password },
    place ? { headers: { 'x-forwarded-for': place } } : {},
  );

it('keeps accounts and sign-ins over a restart', async () => {
  const { email, token, id } = await newPlayer('Ada@Example.com');
  await restart();
  expect((await call('auth/v1/user', undefined, { token })).body.id).toBe(id);
  const { status, body } = await signIn('ada@example.com ', PASSWORD);
  expect([status, body.user.id, body.expires_in]).toEqual([200, id, 3600]);
  expect((await signIn(email, `${PASSWORD}!`)).body.error_code).toBe('invalid_credentials');
});
