// The current session's client, for containers, screens and 3D layers. The session owner provides it.
export {
  ApolloProvider as GraphQLClientProvider,
  useApolloClient as useGraphQLClient,
} from '@apollo/client/react';
