import { expect, test } from 'vitest';
import { updateInOrder } from './updateInOrder';

test('an update that hangs is cancelled by the next one, which includes its changes', async () => {
  const sent: object[] = [];
  const hang = (_: object, signal: AbortSignal) =>
    new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)));
  const succeed = async (input: object) => sent.push(input);

  const first = updateInOrder({ id: 's', name: 'Old', caption: 'Kept' }, hang);
  const other = updateInOrder({ id: 'other', name: 'Other' }, succeed);
  const second = updateInOrder({ id: 's', name: 'New' }, succeed);
  expect(await Promise.all([first, other, second])).toEqual([false, true, true]);
  await updateInOrder({ id: 's', name: 'Newest' }, succeed);
  expect(sent).toEqual([
    { id: 'other', name: 'Other' },
    { id: 's', name: 'New', caption: 'Kept' },
    { id: 's', name: 'Newest' },
  ]);
  const refuse = () => Promise.reject(new Error('refused'));
  await expect(updateInOrder({ id: 's', name: 'Refused' }, refuse)).rejects.toThrow('refused');
});
