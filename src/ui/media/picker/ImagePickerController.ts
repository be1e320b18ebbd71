import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx'
import { currentUserId } from '../../../core/currentUserId'
import { importedPhotos } from './importedPhotos'

export interface ImagePickerOptions {
  /** The number of slots, each for one photo. The user has to fill all of them. */
  maxCount: number
  /** URLs or local paths of the images that the slots show while they are empty. */
  initialImages?: readonly string[]
  /** Called with the photos' local paths, in the order of the slots, after the page has closed. */
  onSelected: (paths: string[]) => void
  /** Replaces the phone's camera. Resolves to the local path of a photo in `importedPhotos`. */
  openCustomCamera?: () => Promise<string | undefined>
  /** Called as soon as a photo has been taken. The page then closes without calling `onSelected`. */
  onCustomCameraResult?: (path: string) => void
}

const maxRecentPhotos = 10

const takePhotoWithPhone = async () => {
  const photo = await importedPhotos.takePhoto()
  return photo && (await importedPhotos.add([photo]))[0]
}

/** Manages which photo is in which slot, and which slot gets the next one. */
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

  /** Opens the phone's gallery right away if there are no photos to choose from yet. */
  async start(): Promise<void> {
    await this.loadRecentPhotos()
    const isEmpty = this.recentPhotos.length === 0 && importedPhotos.photos.length === 0
    const canOpenGallery = !this.options.openCustomCamera && navigator.userActivation.isActive
    if (isEmpty && canOpenGallery) await this.pickFromGallery()
  }

  async loadRecentPhotos(): Promise<void> {
    try {
      const recentPhotos = await importedPhotos.getRecentPhotos(currentUserId())
      runInAction(() => {
        this.recentPhotos = recentPhotos
      })
    } catch (error) {
      console.debug('Failed to load the recent photos:', error)
    }
  }

  /** Puts the photo into the current slot, or removes it from its slot if it already has one. */
  togglePhoto(path: string): void {
    const slot = this.slots.indexOf(path)
    if (slot >= 0) {
      this.clearSlot(slot)
    } else if (this.slots.length > 0) {
      this.slots = this.slots.with(this.currentSlot, path)
      const emptySlot = this.slots.indexOf(undefined)
      if (emptySlot >= 0) this.currentSlot = emptySlot
    }
  }

  clearSlot(slot: number): void {
    this.slots = this.slots.with(slot, undefined)
    this.currentSlot = slot
  }

  selectSlot(slot: number): void {
    this.currentSlot = slot
  }

  /** Lets the user pick photos in the phone's gallery, and puts them into the current slot and the free ones. */
  async pickFromGallery(): Promise<void> {
    const picked = await importedPhotos.add(
      await importedPhotos.pickFromGallery({ multiple: this.slots.length > 1 }),
    )
    const isReplacing = this.slots[this.currentSlot] !== undefined
    const freeSlotCount = this.slots.length - this.filledCount + (isReplacing ? 1 : 0)
    const newPaths = [...new Set(picked)].filter((path) => !this.slots.includes(path))
    for (const path of newPaths.slice(0, freeSlotCount)) this.togglePhoto(path)
  }

  /** Adds the new photo to the recent ones. Resolves to true if the page should close. */
  async takePhoto(): Promise<boolean> {
    const { openCustomCamera, onCustomCameraResult } = this.options
    const path = await (openCustomCamera ?? takePhotoWithPhone)()
    if (!path) return false
    runInAction(() => {
      this.recentPhotos = [path, ...this.recentPhotos].slice(0, maxRecentPhotos)
    })
    const userId = currentUserId()
    if (openCustomCamera && userId) this.saveRecentPhotos(userId, [path])
    onCustomCameraResult?.(path)
    return onCustomCameraResult !== undefined
  }

  submit(): void {
    const paths = this.slots.filter((path) => path !== undefined)
    this.options.onSelected(paths)
    this.saveRecentPhotos(currentUserId(), paths)
  }

  private async saveRecentPhotos(userId: string, paths: readonly string[]): Promise<void> {
    try {
      await importedPhotos.saveRecentPhotos(userId, paths)
    } catch (error) {
      console.debug('Failed to save the recent photos:', error)
    }
  }
}
