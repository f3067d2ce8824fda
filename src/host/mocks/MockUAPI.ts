import { ApolloClient, HttpLink, InMemoryCache } from '@apollo/client';
import { ApplicationContext, InputEmitter, NimbrelAPI, type PlatformContext } from '#/runtime';
import { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { MockKeyValueStore } from './MockKeyValueStore';
import { MockPlatformContext } from './MockPlatformContext';
import { MockSpaceInterface } from './MockSpaceInterface';

export class MockApplicationContext extends ApplicationContext {
  constructor(
    platformContext: PlatformContext = new MockPlatformContext(),
    halcyraClient: HalcyraClient = HalcyraClient.create(),
  ) {
    super(platformContext, halcyraClient);
  }
}

function offlineClient(): ApolloClient {
  const client = new ApolloClient({ link: new HttpLink({ uri: '' }), cache: new InMemoryCache() });
  client.prioritizeCacheValues = true;
  return client;
}

/** A layer API without a device, network or backend. */
export class MockUAPI extends NimbrelAPI {
  constructor(initialFlags: Readonly<Record<string, unknown>> = {}) {
    super(
      new MockApplicationContext(),
      offlineClient(),
      new MockKeyValueStore(),
      new InputEmitter(),
      new MockSpaceInterface(),
      { getValues: () => initialFlags },
    );
  }
}
