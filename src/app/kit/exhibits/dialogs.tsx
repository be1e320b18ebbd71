/*
 * Gives each sample dialog or sheet a button that opens it with fixed content. A table maps the
 * button label to an opening function, and render turns its entries into buttons in the order they
 * are written. Some entries push a route through the navigator and hand closeDialog to the dialog
 * as its callbacks, so either answer just pops the route. The others call a show function of the
 * dialog or of DialogUtils and get no closeDialog from here. Whatever a dialog returns is dropped.
 */
import { navigator } from '../../../core/navigator/Navigator'
import { CommonConfirmationLeftDialog } from '../../../ui/dialogs/CommonConfirmationLeftDialog'
import { CommonInputConfirmDialog } from '../../../ui/dialogs/CommonInputConfirmDialog'
import { CommonShareToPcWidget } from '../../../ui/dialogs/CommonShareToPcWidget'
import { ConfirmationDialog } from '../../../ui/dialogs/ConfirmationDialog'
import { DialogUtils } from '../../../ui/dialogs/DialogUtils'
import { GroupDisbandedDialog } from '../../../ui/dialogs/GroupDisbandedDialog'
import { MessageDialog } from '../../../ui/dialogs/MessageDialog'
import { SourcesDialog } from '../../../ui/dialogs/SourcesDialog'
import { showGenderPicker } from '../../../ui/dialogs/showGenderPicker'
import { CustomButton } from '../../../ui/widgets/CustomButton'
import { Example } from '../Exhibit'

/**
 * Takes no route name, so one function can serve all the dialogs below. It relies on the dialog
 * being the current route at the moment its button is pressed.
 */
const closeDialog = () => navigator.pop()
/**
 * The name gets a leading slash, so 'SourcesDialog' is pushed as '/SourcesDialog'. The three
 * ConfirmationDialog variants share one route name and differ only in what they render. Without a
 * third argument the route is a dialog.
 */
const openRoute = (name: string, render: () => React.ReactNode, kind: 'dialog' | 'sheet' = 'dialog') =>
  void navigator.push({ name: `/${name}`, kind, render })

/**
 * Spread ahead of the other props, so a dialog can replace any of these by naming it afterwards.
 */
const confirmationProps = {
  cancelText: 'Cancel',
  confirmText: 'Confirm',
  onCancel: closeDialog,
  onConfirm: closeDialog,
}
/**
 * Even indexes get the short title and odd ones the long title. Every third source, counted from
 * index 0, has an empty icon, because slice(1, 1) yields '' there while slice(0, undefined)
 * returns the whole path. Index 3, for example, has the long title and no icon, and index 4 the
 * short title with an icon.
 */
const sources = Array.from({ length: 12 }, (_, index) => ({
  title: ['How tides work', 'The moon and the sea, explained for people who live beside it'][index % 2]!,
  url: `https://example.com/articles/${index}/the-moon-and-the-sea-explained-at-length`,
  icon: '/pictures/icon_load.svg'.slice(index % 3 ? 0 : 1, index % 3 ? undefined : 1),
}))

const dialogs: Record<string, () => void> = {
  ConfirmationDialog: () =>
    openRoute('ConfirmationDialog', () => (
      <ConfirmationDialog
        {...confirmationProps}
        title="Join the group?"
        subText="Sunday football, the ones who really come every week"
        note="Its 24 members will see your name."
      />
    )),
  'ConfirmationDialog, title only': () =>
    openRoute('ConfirmationDialog', () => <ConfirmationDialog {...confirmationProps} title="Sign out?" />),
  'ConfirmationDialog, loading': () =>
    openRoute('ConfirmationDialog', () => (
      <ConfirmationDialog
        {...confirmationProps}
        title="Join the group?"
        content="Sunday football"
        loadingText="Joining"
        isLoading
      />
    )),
  CommonConfirmationLeftDialog: () =>
    openRoute('CommonConfirmationLeftDialog', () => (
      <CommonConfirmationLeftDialog
        {...confirmationProps}
        title="Find your friends"
        content="Zorvi looks through your contacts for people who are here already. Nobody is told, and nobody is invited without you."
        note="You can take this back in your phone's settings at any time."
      />
    )),
  CommonInputConfirmDialog: () =>
    openRoute('CommonInputConfirmDialog', () => (
      <CommonInputConfirmDialog {...confirmationProps} title="Remark" hint="How do you call them?" />
    )),
  'GroupDisbandedDialog (CommonSingleConfirmDialog)': GroupDisbandedDialog.show,
  MessageDialog: () =>
    openRoute('MessageDialog', () => (
      <MessageDialog
        title="Answer the second call?"
        content="You are in a call already. It ends when you answer this one."
        leftText="Cancel"
        rightText="Answer"
        onLeft={closeDialog}
        onRight={closeDialog}
        isTitleCenter
      />
    )),
  SourcesDialog: () => openRoute('SourcesDialog', () => <SourcesDialog sources={sources} />, 'sheet'),
  showGenderPicker: () => void showGenderPicker('Female'),
  CommonShareToPcWidget: () =>
    void CommonShareToPcWidget.show({
      link: 'https://example.com',
      shareText: 'https://example.com',
      title: 'Continue on desktop',
      content: 'Your work is saved. Unlock advanced features on the desktop.',
      kind: 'design',
    }),
  FanKuiDialog: () => void DialogUtils.showFanKuiDialog(),
  DownloadDialog: () =>
    void DialogUtils.showDownLoadDialog({
      conversationId: '',
      title: 'The moon and the sea.pdf',
      // This promise never settles, so code that awaits the file URL stays in its waiting state.
      requestFileUrl: () => new Promise(() => {}),
      onFailed: () => {},
      onDownloaded: () => {},
    }),
}

export const exhibit = {
  title: 'Dialogs and sheets',
  render: () => (
    <Example name="Tap one">
      {Object.entries(dialogs).map(([label, show]) => (
        <CustomButton key={label} type="outlined" borderWidth={1} padding={[8, 16]} onPressed={show}>
          {label}
        </CustomButton>
      ))}
    </Example>
  ),
}
