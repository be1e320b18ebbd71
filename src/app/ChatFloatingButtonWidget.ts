/** A small window over other apps, where the phone has such a thing. */
export interface OverlayWindow {
  listen(onMessage: (message: { type: string; x?: number }) => void): () => void
  resize(width: number, height: number, options: { isDraggable: boolean }): Promise<void>
}

const pause = 3000

/** Shrinks the window to a narrow tab some time after it has come up, or has been drawn to the edge of the screen. */
export class ChatFloatingButtonWidget {
  private timer: ReturnType<typeof setTimeout> | undefined
  private readonly stopListening: () => void

  constructor(private readonly window: OverlayWindow) {
    this.stopListening = window.listen(({ type, x }) => {
      if (type === 'init' || type === 'moveStart') this.stay()
      if (type === 'init' || (type === 'moveFinish' && x === 0)) this.collapseSoon()
    })
  }

  dispose(): void {
    this.stopListening()
    this.stay()
  }

  private stay(): void {
    clearTimeout(this.timer)
    this.timer = undefined
  }

  private collapseSoon(): void {
    this.timer ??= setTimeout(async () => {
      await this.window.resize(32, 66, { isDraggable: true })
      this.timer = undefined
    }, pause)
  }
}
