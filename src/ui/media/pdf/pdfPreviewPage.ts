import { page } from '../../../core/navigator/page'

/** A PDF that lies on the phone. */
export const pdfPreviewPage = page<{ path: string }>(
  '/PdfPreviewWidget',
  async () => (await import('./PdfPreviewWidget')).PdfPreviewWidget,
)
