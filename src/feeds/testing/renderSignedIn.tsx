import { render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { LoggedInContext, type LoggedInUser } from '#/app/contexts/LoggedInContext';
import { defaultVeskContextValues, VeskContext } from '#/app/services/VeskContext';
import { ConfigContext, createMockConfig } from '#/core/config/ConfigContext';
import { createLocalFlagsManager } from '#/core/flags/createLocalFlagsManager';
import { FlagsProvider } from '#/core/flags/FlagsContext';
import type { FlagValues } from '#/core/flags/flagSet';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import type { VeskAnalytics } from '#/core/telemetry/VeskAnalytics';
import { GraphQLClientProvider } from '#/data/client/GraphQLClientContext';
import { createDummyUserProfileFragment } from '#/data/dummyCreators';
import { mockService } from '#/data/testing/mockService';

export const ME = createDummyUserProfileFragment('me', 'me');

interface Options {
  /** The service's response to each request. */
  respond?: Parameters<typeof mockService>[0];
  flags?: Partial<FlagValues>;
  user?: LoggedInUser;
}

/** Renders a view in the contexts of a signed-in user, and records its requests and analytics events. */
export function renderSignedIn(view: ReactNode, { respond = () => null, flags, user = ME }: Options = {}) {
  const { client, requests } = mockService(respond);
  const events: [name: string, parameters: unknown][] = [];
  const analytics = {
    ...defaultVeskContextValues.analytics,
    logEvent: (name: string, parameters?: unknown) => void events.push([name, parameters]),
  };
  const manager = createLocalFlagsManager(flags);
  const config = createMockConfig();
  const services = { ...defaultVeskContextValues, analytics };
  const wrapper = ({ children }: { children: ReactNode }) => (
    <ConfigContext value={config}>
      <VeskContext value={services}>
        <AnalyticsContext value={analytics as VeskAnalytics}>
          <FlagsProvider manager={manager}>
            <GraphQLClientProvider client={client}>
              <LoggedInContext value={user}>{children}</LoggedInContext>
            </GraphQLClientProvider>
          </FlagsProvider>
        </AnalyticsContext>
      </VeskContext>
    </ConfigContext>
  );
  return { ...render(view, { wrapper }), client, requests, events };
}
