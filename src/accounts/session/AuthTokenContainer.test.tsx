import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { TokenManager } from '#/app/contexts/TokenManager';
import { replace } from '#/platform/testing/replace';
import { ErrorRow } from '#/ui/listRows';
import { AuthTokenContainer } from './AuthTokenContainer';

afterEach(() => void vi.useRealTimers());

test.each([
  ['by itself', () => {}, 1000],
  ['at once by RETRY', () => fireEvent.click(screen.getByText('RETRY')), 0],
])(
  'a token that could not be renewed is requested again %s, and is never taken for none',
  async (_, retry, wait) => {
    vi.useFakeTimers();
    const offline = new Error('offline');
    const readToken = vi
      .fn(async (): Promise<string | undefined> => 'renewed')
      .mockRejectedValueOnce(offline);
    replace(TokenManager, { readToken });
    render(
      <AuthTokenContainer
        refreshInterval={60_000}
        renderFailure={(onRetry) => <ErrorRow text="" onRetry={onRetry} />}
      >
        {String}
      </AuthTokenContainer>,
    );
    const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
    await pass(0);
    expect(document.body.textContent).toBe('RETRY');
    retry();
    await pass(wait);
    expect(document.body.textContent).toBe('renewed');

    readToken.mockRejectedValueOnce(offline).mockResolvedValueOnce('next');
    await pass(60_000);
    expect(document.body.textContent).toBe('renewed');
    await pass(1000);
    expect(document.body.textContent).toBe('next');

    readToken.mockResolvedValueOnce(undefined);
    await pass(60_000);
    expect(document.body.textContent).toBe('null');
  },
);
