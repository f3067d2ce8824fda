import { CloseButton, SheetHeader } from '../sheetParts';

/** The header of the comments drawer. It is there whatever the state of the list. */
export function CommentsHeader({ title = 'Comments', close }: { title?: string; close: () => void }) {
  return (
    <SheetHeader title={title} titleTestID="number_of_comments">
      <CloseButton onPress={close} testID="comments_close_button" />
    </SheetHeader>
  );
}
