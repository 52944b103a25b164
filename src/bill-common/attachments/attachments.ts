import { openPopup } from '@/ui/popups/popups'
import AttachmentPage from './AttachmentPage.vue'

/** Shows the pictures of a bill; ends when changes have been saved. */
export const editAttachments = (billId: string, disabled = false): Promise<unknown> =>
  openPopup(AttachmentPage, { billId, disabled })
