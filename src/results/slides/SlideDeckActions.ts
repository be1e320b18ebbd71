/*
 * Carries out what the user picks on the slides page and in its download menu. The deck supplies
 * the slides and the PDF, while the product supplies the id, title, link and cover. Playing opens
 * the deck in the app, whereas editing and PPTX both end in the same dialog with a link for the
 * desktop. Sharing may have to ask the back end for a cover first.
 */
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { ask } from '../../core/api/ask'
import { Global } from '../../core/environment/Global'
import { showFailToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import { AttachmentCode } from '../../model/message/GroupChatAttachmentsModel'
import { GroupChatMessageContentType } from '../../model/message/GroupChatMessageContentType'
import { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { GroupChatMessageType } from '../../model/message/GroupChatMessageType'
import type { GroupCreateMessageModel } from '../../model/product/GroupCreateMessageModel'
import { getFileUrl } from '../../model/product/productEndpoints'
import { SearchType } from '../../model/product/SearchType'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { ShareChatBottomSheet } from '../../routes/ShareChatBottomSheet'
import { CommonShareToPcWidget } from '../../ui/dialogs/CommonShareToPcWidget'
import { DialogUtils } from '../../ui/dialogs/DialogUtils'
import { pdfPreviewPage } from '../../ui/pages'
import { landscapeSlidesPage } from '../pages'
import type { SlideDeck } from './SlideDeck'

/** Plays, edits, shares and downloads a deck. */
export class SlideDeckActions {
  private readonly conversationId: string
  private readonly title: string

  constructor(
    private readonly deck: SlideDeck,
    private readonly product: Pick<
      GroupCreateMessageModel,
      'conversation_id' | 'link_url' | 'title' | 'cover'
    >,
  ) {
    this.conversationId = product.conversation_id ?? ''
    this.title = product.title ?? ''
  }

  play(): void {
    // Hands over the same deck object, so slides and measured heights are there without another
    // load.
    void landscapeSlidesPage.open({ deck: this.deck })
  }

  /** Editing is only possible on desktop computers, so this shows a link to open there. */
  async showDesktopLink(): Promise<void> {
    trackEvent(AnalyticEvent.taskDesignEdit)
    // Keeps an id with special characters within its parameter: `a&b` becomes `a%26b`.
    const id = encodeURIComponent(this.conversationId)
    const link = `${Global.globalBaseUrl}/?conversationId=${id}&messageType=slide&redirectType=pcGuide`
    await CommonShareToPcWidget.show({
      link,
      shareText: link,
      title: S.current.continueOnDesktop,
      content: S.current.yourWorkIsSavedUnlockAdvancedFeaturesOnTheDesktop,
      kind: 'slide',
    })
  }

  /**
   * Opens the share sheet. If the cover has to be loaded first, does nothing if the user has left or opened the sheet
   * in the meantime.
   */
  async share(): Promise<void> {
    // Remembered before the request, to be compared after it.
    const page = navigator.top
    // The default is evaluated only if `cover` is undefined, so a product with a cover causes no
    // request and no wait.
    const { link_url: url = '', cover = await this.fetchCover() } = this.product
    if (navigator.top !== page) return
    const message = new GroupChatMessageModel({
      message_type: GroupChatMessageType.share,
      content_type: GroupChatMessageContentType.shareSlides,
      content: this.title,
      payload: {
        shareUrl: /^https?:\/\//.test(url) ? url : `https://${url}`,
        shareUniqueId: this.conversationId,
      },
      ...(cover && { attachments: [{ attachment_url: cover, attachment_type: AttachmentCode.image }] }),
    })
    ShareChatBottomSheet.show(message)
  }

  downloadAsPDF(): void {
    const { conversationId, title } = this
    // Not awaited, so the event below is recorded when the download begins, whatever its outcome.
    void DialogUtils.showDownLoadDialog({
      conversationId,
      title,
      // The export is requested only when the dialog calls this. An empty string means that it
      // failed.
      requestFileUrl: () => this.deck.getPDFUrl(),
      onFailed: () => showFailToast(S.current.networkConnectionFailedPleaseTryAgain),
      onDownloaded: (path) => void pdfPreviewPage.open({ path }),
    })
    trackEvent(AnalyticEvent.download_pdf)
  }

  /** PPTX files are only available on desktop computers. */
  showDesktopLinkForPPTX(): void {
    // Records `taskDesignEdit` before its first `await`, so a tap on PPTX yields two events, that
    // one first.
    void this.showDesktopLink()
    trackEvent(AnalyticEvent.download_ppt)
  }

  /**
   * Undefined if the request fails, in which case `share` goes on without a picture.
   */
  private async fetchCover(): Promise<string | undefined> {
    const { data } = await ask(getFileUrl, {
      conversation_id: this.conversationId,
      mode: SearchType.aiSlides,
    })
    return data?.cover
  }
}

/**
 * Looks the manager up for each event, so importing this module doesn't require it to be
 * registered yet.
 */
const trackEvent = (event: AnalyticEvent) => locator.find(AnalyticsManager).event(event)
