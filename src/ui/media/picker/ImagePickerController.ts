import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx'
import { currentUserId } from '../../../core/currentUserId'
import { photoLibrary } from './photoLibrary'

export interface ImagePickerOptions {
  /** The number of slots to fill; each takes one photo. */
  maxCount: number
  /** What an empty slot shows: an address or a local path for each, or none at all. */
  initialImages?: readonly string[]
  /** Gets the photos' local paths, in the order of the slots, once the page has closed. */
  onSelected: (paths: string[]) => void
  /** Takes the place of the phone's camera; resolves to the local path of a photo of `photoLibrary`. */
  openCustomCamera?: () => Promise<string | undefined>
  /** Gets a photo as soon as it is taken, and the page closes. */
  onCustomCameraResult?: (path: string) => void
}

const maxRecentPhotos = 10

const takeWithPhoneCamera = async () => {
  const photo = await photoLibrary.takePhoto()
  return photo && (await photoLibrary.add([photo]))[0]
}

/** Which photo is in which slot, and where the next one goes. */
export class ImagePickerController {
  slots: readonly (string | undefined)[]
  currentSlot = 0
  recentPhotos: readonly string[] = []

  constructor(readonly options: ImagePickerOptions) {
    this.slots = Array(options.maxCount).fill(undefined)
    makeObservable(this, {
      slots: observableRef,
      currentSlot: observable,
      recentPhotos: observableRef,
      canSubmit: computed,
      filledCount: computed,
      togglePhoto: action,
      clearSlot: action,
      selectSlot: action,
    })
  }

  get filledCount(): number {
    return this.slots.filter(Boolean).length
  }

  get canSubmit(): boolean {
    return this.filledCount > 0 && this.filledCount === this.slots.length
  }

  /** With nothing to choose from, the phone's gallery opens at once: that is what the user came for. */
  async start(): Promise<void> {
    await this.loadRecentPhotos()
    const isEmpty = this.recentPhotos.length === 0 && photoLibrary.photos.length === 0
    const mayOpen = !this.options.openCustomCamera && navigator.userActivation.isActive
    if (isEmpty && mayOpen) await this.pickFromGallery()
  }

  async loadRecentPhotos(): Promise<void> {
    try {
      const recent = await photoLibrary.getRecentPhotos(currentUserId())
      runInAction(() => {
        this.recentPhotos = recent
      })
    } catch (error) {
      console.debug('The photos used last are not known:', error)
    }
  }

  /** Puts the photo into the current slot, or takes it out of the one it is in. */
  togglePhoto(path: string): void {
    const slot = this.slots.indexOf(path)
    if (slot >= 0) {
      this.clearSlot(slot)
    } else if (this.slots.length > 0) {
      this.slots = this.slots.with(this.currentSlot, path)
      const empty = this.slots.indexOf(undefined)
      if (empty >= 0) this.currentSlot = empty
    }
  }

  clearSlot(slot: number): void {
    this.slots = this.slots.with(slot, undefined)
    this.currentSlot = slot
  }

  selectSlot(slot: number): void {
    this.currentSlot = slot
  }

  /** What the user has picked in the phone's gallery goes into the current slot and those that are free. */
  async pickFromGallery(): Promise<void> {
    const picked = await photoLibrary.add(
      await photoLibrary.pickFromGallery({ several: this.slots.length > 1 }),
    )
    const isReplacing = this.slots[this.currentSlot] !== undefined
    const room = this.slots.length - this.filledCount + (isReplacing ? 1 : 0)
    const others = [...new Set(picked)].filter((path) => !this.slots.includes(path))
    for (const path of others.slice(0, room)) this.togglePhoto(path)
  }

  /** The photo comes first among the others. True when the page has nothing more to do. */
  async takePhoto(): Promise<boolean> {
    const { openCustomCamera, onCustomCameraResult } = this.options
    const path = await (openCustomCamera ?? takeWithPhoneCamera)()
    if (!path) return false
    runInAction(() => {
      this.recentPhotos = [path, ...this.recentPhotos].slice(0, maxRecentPhotos)
    })
    const userId = currentUserId()
    if (openCustomCamera && userId) this.saveRecentPhotos(userId, [path])
    onCustomCameraResult?.(path)
    return onCustomCameraResult !== undefined
  }

  /** Hands over what is in the slots. */
  submit(): void {
    const paths = this.slots.filter((path) => path !== undefined)
    this.options.onSelected(paths)
    this.saveRecentPhotos(currentUserId(), paths)
  }

  private async saveRecentPhotos(userId: string, paths: readonly string[]): Promise<void> {
    try {
      await photoLibrary.saveRecentPhotos(userId, paths)
    } catch (error) {
      console.debug('The photos are not remembered for the next time:', error)
    }
  }
}
