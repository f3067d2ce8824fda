import { gql } from '#/data/documents/gql';

function spaceFieldDocuments<Field extends 'crop' | 'trailerPath'>(field: Field) {
  type Space = { id: string } & Record<Field, string | null>;
  return {
    SpaceByID: gql<{ getSpaceByID: { node: Space | null } | null }, { id: string }>(`
      query SpaceByID($id: ID!) {
        getSpaceByID(id: $id) { __typename id node { __typename id ${field} } }
      }
    `),
    SpaceUpdate: gql<{ updateSpace: Space }, { input: Space }>(`
      mutation UpdateSpace($input: SpaceUpdate!) {
        updateSpace(input: $input) { __typename id ${field} }
      }
    `),
  };
}

export const CropDocuments = {
  ...spaceFieldDocuments('crop'),
  createCaptureAssetForSpace: gql<
    { createCaptureAssetForSpace: boolean },
    { spaceId: string; name: string; processParameters: string }
  >(`
    mutation createCaptureAssetForSpace($spaceId: ID!, $name: String!, $processParameters: String!) {
      createCaptureAssetForSpace(input: { id: $spaceId, name: $name, processParameters: $processParameters })
    }
  `),
};

export const TrailerDocuments = spaceFieldDocuments('trailerPath');
