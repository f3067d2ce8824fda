import { type Ref, useCallback } from 'react';
import { type FlatList, StyleSheet, View } from 'react-native';
import { useCommentsForSpace } from '#/data/comments/CommentsForSpaceContainer';
import type { Comment } from '#/data/types';
import { ListFooter } from '#/ui/listRows';
import { ResumedList } from '#/ui/ResumedList';
import { LargeSpinner } from '../sheetParts';
import { CommentComponent } from './CommentComponent';
import { CommentsHeader } from './CommentsHeader';

const PAGE_SIZE = 20;

interface Props {
  target: string;
  id: string;
  setRef?: Ref<FlatList<Comment>>;
  close: () => void;
}

const keyExtractor = ({ id }: Comment) => id;

const getHeaderText = (count: number) => `${count} ${count === 1 ? 'Comment' : 'Comments'}`;

/** The count header and the paged comments of a space. */
export function CommentsList(props: Props) {
  if (props.target !== 'SPACE') throw new Error('Invalid target for CommentList');
  return (
    <CommentsListPresentational {...props} {...useCommentsForSpace({ id: props.id, first: PAGE_SIZE })} />
  );
}

function CommentsListPresentational({
  id,
  setRef,
  close,
  ...list
}: Props & ReturnType<typeof useCommentsForSpace>) {
  const { comments, totalCount, loading, fetching, error, pageError, fetchMore, refetch } = list;
  const renderItem = useCallback(
    ({ item }: { item: Comment }) => <CommentComponent comment={item} id={id} />,
    [id],
  );
  // A failure shows as `pageError`.
  const loadMore = () => fetchMore().catch(() => {});

  const isEmpty = comments.length === 0;
  if (loading && isEmpty) {
    return (
      <View style={styles.fill}>
        <CommentsHeader close={close} />
        <LargeSpinner style={styles.fill} />
      </View>
    );
  }
  const hasFailed = isEmpty && Boolean(error);
  return (
    <View style={styles.fill}>
      <CommentsHeader title={hasFailed ? undefined : getHeaderText(totalCount)} close={close} />
      <ResumedList
        name={`comments of ${id}`}
        testID="comments_list"
        ref={setRef}
        data={comments}
        keyExtractor={keyExtractor}
        renderItem={renderItem}
        initialNumToRender={8}
        windowSize={10}
        decelerationRate="fast"
        onEndReachedThreshold={0.3}
        fetchMore={loading || fetching || pageError ? undefined : loadMore}
        ListFooterComponent={
          fetching ? (
            <LargeSpinner />
          ) : (
            <ListFooter
              error={hasFailed || pageError}
              onRetry={hasFailed ? refetch : loadMore}
              isEmpty={isEmpty}
              emptyText="No comments yet."
            />
          )
        }
      />
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
