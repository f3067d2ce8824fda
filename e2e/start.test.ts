import { expect } from 'vitest';
import { test } from './app';

test('the app starts without errors', async ({ phone }) => {
  await phone.page.goto('/');
  await phone.page.getByText('Plenoro').waitFor();
  expect(phone.errors).toEqual([]);
});
