import { useContext, useRef } from 'react';
import type { FlatList } from 'react-native';
import {
  PlenoroNavigatorContext,
  PlenoroNavigatorContextContainer,
} from '#/app/actions/PlenoroNavigatorContext';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { slideTransitions } from '#/app/navigation/slideTransitions';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import type { PropsOfScreen } from '#/core/types/Navigator';
import { PlacesContainer } from '#/data/lists/places';
import {
  HashTagSearchQuery,
  splitLoading,
  UserSearchQuery,
  useFollowSuggestions,
  useHashTagSuggestions,
} from '#/data/lists/searches';
import type { PlaceWithPreview, TagWithPreview, User } from '#/data/types';
import { keyboard } from '#/platform/keyboard';
import { useStableCallback } from '#/ui/useStableCallback';
import { CollectionRow } from './CollectionRow';
import { SearchResults } from './SearchResults';
import { SEARCH_TYPE, SearchScreenController, type SearchState } from './SearchScreenController';
import { SearchScreenPresentational } from './SearchScreenPresentational';
import { UserRow } from './UserRow';
import { useToggleFollow } from './useToggleFollow';

/** With `disableSearchShortEntries`, shorter queries do not search places. */
const MIN_PLACE_TEXT_LENGTH = 3;

type Props = PropsOfScreen<'SEARCH'>;

function SearchScreen({ navigator, search }: Pick<Props, 'navigator'> & { search: SearchState }) {
  const actions = useContext(PlenoroNavigatorContext);
  const analytics = useContext(AnalyticsContext);
  const { id: ownID } = useContext(LoggedInContext);
  const { disableSearchShortEntries, enableHashTags, enableAnimatedScreens } =
    useContext(FlagsContext).settings;
  const transition = slideTransitions(enableAnimatedScreens).right;
  const { searchType, searchText, throttledSearchText: query } = search;
  const suggestedUsers = useFollowSuggestions();
  const suggestedTags = useHashTagSuggestions();
  const toggleFollow = useToggleFollow('search');
  const list = useRef<FlatList>(null);

  const leave = (event: string, parameters: object) => {
    keyboard.dismiss();
    analytics.logEvent(event, parameters);
  };
  const openUser = useStableCallback(({ id }: User) => {
    leave('selected_profile_from_search', { id, fromSuggest: !searchText });
    actions.goToUserProfile(id, transition);
  });
  const openPlace = ({ id }: PlaceWithPreview) => {
    leave('selected_location_from_search', { placeID: id });
    actions.goToLocationSpaceFeed(id, transition);
  };
  const openTag = ({ name }: TagWithPreview) => {
    leave('selected_hashtag_from_search', { hashTag: name });
    actions.goToHashTagSpaceFeed(name, transition);
  };
  const goBack = () => {
    navigator.setScreenProps({
      searchText: '',
      searchType: disableSearchShortEntries ? SEARCH_TYPE.USER : SEARCH_TYPE.LOCATION,
    });
    navigator.popScreen(transition);
  };

  const skipShortEntry =
    disableSearchShortEntries && searchType === SEARCH_TYPE.LOCATION && query.length < MIN_PLACE_TEXT_LENGTH;
  const sentText = skipShortEntry ? '' : query;
  const shared = {
    listRef: list,
    name: `${searchType} ${sentText}`,
    isSuggested: skipShortEntry || !searchText,
  };
  return (
    <SearchScreenPresentational
      {...search}
      enableHashTags={enableHashTags}
      disableSearchShortEntries={disableSearchShortEntries}
      goBack={goBack}
      onSubmit={() => analytics.logEvent('search_query_complete', { query: searchText, searchType })}
      scrollToTop={() => list.current?.scrollToOffset({ offset: 0, animated: false })}
    >
      {searchType === SEARCH_TYPE.LOCATION && (
        <PlacesContainer text={sentText}>
          {({ places, ...result }) => (
            <SearchResults
              {...shared}
              result={{ ...result, dataList: places }}
              renderRow={(place) => (
                <CollectionRow
                  icon="pin"
                  name={place.name}
                  spaces={place.spaces}
                  onPress={() => openPlace(place)}
                />
              )}
            />
          )}
        </PlacesContainer>
      )}
      {searchType === SEARCH_TYPE.USER && (
        <UserSearchQuery searchText={query}>
          {(found) => (
            <SearchResults
              {...shared}
              result={query ? { ...found, ...splitLoading(found) } : suggestedUsers}
              renderRow={(user) => (
                <UserRow
                  user={user}
                  onPress={openUser}
                  onToggleFollow={user.id === ownID ? undefined : toggleFollow}
                />
              )}
            />
          )}
        </UserSearchQuery>
      )}
      {searchType === SEARCH_TYPE.HASHTAG && (
        <HashTagSearchQuery searchText={query}>
          {(found) => (
            <SearchResults
              {...shared}
              result={query ? { ...found, ...splitLoading(found) } : suggestedTags}
              renderRow={(tag) => (
                <CollectionRow
                  icon="hashtag"
                  name={tag.name}
                  spaces={tag.tagSpaces}
                  onPress={() => openTag(tag)}
                />
              )}
            />
          )}
        </HashTagSearchQuery>
      )}
    </SearchScreenPresentational>
  );
}

/** Searches places, users and hashtags. */
export function SearchScreenComponent({ navigator, searchType, searchText }: Props) {
  return (
    <PlenoroNavigatorContextContainer navigator={navigator}>
      <SearchScreenController
        searchType={Object.values(SEARCH_TYPE).find((type) => type === searchType) ?? SEARCH_TYPE.LOCATION}
        searchText={searchText ?? ''}
        save={(change) => navigator.setScreenProps(change)}
      >
        {(search) => <SearchScreen navigator={navigator} search={search} />}
      </SearchScreenController>
    </PlenoroNavigatorContextContainer>
  );
}
