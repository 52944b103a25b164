import { openPopup } from '@/ui/popups/popups'
import AttachmentPage from './AttachmentPage.vue'

/** Opens the pictures of a bill, and resolves when changes have been saved. */
export const editAttachments = (billId: string, disabled = false): Promise<unknown> =>
  openPopup(AttachmentPage, { billId, disabled })
