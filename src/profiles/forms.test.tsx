import { act, renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { COPIES } from '#/core/constants/COPIES';
import { ERRORS } from '#/core/constants/ERRORS';
import { useEditProfileController } from './edit/useEditProfileController';
import { useDeleteAccountController } from './settings/useDeleteAccountController';

const USER = {
  id: 'me',
  username: 'me',
  firstName: 'First',
  lastName: 'Last',
  profileUrl: 'photo',
  bio: null,
  city: null,
};

function edit(enableOneScreenSignUp: boolean) {
  const [save, logEvent] = [vi.fn(), vi.fn()];
  const { result } = renderHook(() =>
    useEditProfileController({ user: USER, save, analytics: { logEvent }, enableOneScreenSignUp }),
  );
  return { result, save, logEvent };
}

test('the one-name form saves the joined name as the first name', () => {
  const { result, save, logEvent } = edit(true);
  result.current.save();
  expect(save).toHaveBeenCalledWith({ ...USER, id: undefined, firstName: 'First Last', lastName: null });
  expect(logEvent).toHaveBeenCalledWith('edit_profile', { id: 'me', fields: ['firstName', 'lastName'] });
});

test('a save sends the last accepted values, null for an empty name, and no failed photo', () => {
  const { result, save, logEvent } = edit(false);
  for (const [field, value] of [
    ['lastName', ''],
    ['profileUrl', ''],
    ['bio', ''],
    ['username', 'new'],
    ['username', 'new.'],
  ] as const) {
    act(() => result.current.onChangeProfileField(field, value));
  }
  expect(result.current.inputError).toBe(ERRORS.SIGNUP_INVALID_NICKNAME);
  result.current.save();
  expect(save.mock.calls).toStrictEqual([
    [{ username: 'new', firstName: 'First', lastName: null, bio: '', city: null }],
  ]);
  expect(logEvent).toHaveBeenCalledWith('edit_profile', {
    id: 'me',
    fields: ['username', 'lastName', 'bio'],
  });
});

test('deleting an account takes one reason, keeps it across steps, and can be retried', async () => {
  const [goBack, logEvent] = [vi.fn(), vi.fn()];
  const deleteAccount = vi.fn().mockRejectedValueOnce(new Error('down'));
  const { result } = renderHook(() =>
    useDeleteAccountController({
      analytics: { logEvent },
      goBack,
      deleteAccount,
      deviceInfoDevice: 'phone',
      deviceInfoVersion: '1.0',
    }),
  );
  act(() => result.current.toggleReason('Privacy / Data Concerns'));
  act(() => result.current.toggleReason('Other'));
  expect(result.current.notificationMessage).toBe(COPIES.ONLY_ONE_REASON);
  act(() => result.current.goToConfirmStep());
  act(() => result.current.goBack());
  expect(goBack).not.toHaveBeenCalled();

  await act(() => result.current.deleteAccount());
  expect(result.current.error).toBe(true);
  await act(() => result.current.deleteAccount());
  expect(result.current.error).toBe(false);
  expect(deleteAccount).toHaveBeenLastCalledWith({
    feedback: '',
    reasons: ['Privacy / Data Concerns'],
    device: 'phone',
    version: '1.0',
  });
  expect(logEvent).toHaveBeenCalledWith('delete_account', { Privacy_or_Data_Concerns: 'true' });
});
