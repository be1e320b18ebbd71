/*
 * Holds one draft as plain fields, from which the getters derive its state. `DBManager` also
 * passes stored rows to the constructor, so drafts read from the database have the getters too.
 */
import { missingInteger } from '../core/json/missingInteger'

/** Something that a user is generating from a template, with its progress. */
export class DraftStatusModel {
  id = missingInteger
  draftId = ''
  userId?: string
  templateId?: string
  /** 1 generating, 2 completed, 3 failed. */
  status = missingInteger
  createdAt?: Date
  updatedAt?: Date
  thumbnailUrl?: string
  originalUrl?: string
  templateName?: string
  workflowCode?: string
  outputParamsJson?: string
  gameId?: string

  constructor(values: Partial<DraftStatusModel> = {}) {
    // An explicit undefined in `values` overwrites a default as well.
    Object.assign(this, values)
  }

  /**
   * With a status outside 1 to 3, all three getters are false.
   */
  get isGenerating(): boolean {
    return this.status === 1
  }

  get isCompleted(): boolean {
    return this.status === 2
  }

  get isFailed(): boolean {
    return this.status === 3
  }

  toString(): string {
    const { draftId, status, templateId = null, createdAt = null } = this
    return `DraftStatusModel(draftId: ${draftId}, status: ${status}, templateId: ${templateId}, createdAt: ${createdAt})`
  }
}
