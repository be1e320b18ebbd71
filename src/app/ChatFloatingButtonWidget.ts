/** A small floating window above other apps, on platforms that support one. */
export interface OverlayWindow {
  onMessage(listener: (message: { type: string; x?: number }) => void): () => void
  resize(width: number, height: number, options: { isDraggable: boolean }): Promise<void>
}

const collapseDelay = 3000

/** Collapses the floating window to a narrow tab soon after it appears or is dragged to the screen's edge. */
export class ChatFloatingButtonWidget {
  private timer: ReturnType<typeof setTimeout> | undefined
  private readonly stopListening: () => void

  constructor(private readonly window: OverlayWindow) {
    this.stopListening = window.onMessage(({ type, x }) => {
      if (type === 'init' || type === 'moveStart') this.cancelCollapse()
      const isDroppedAtEdge = type === 'moveFinish' && x === 0
      if (type === 'init' || isDroppedAtEdge) this.scheduleCollapse()
    })
  }

  dispose(): void {
    this.stopListening()
    this.cancelCollapse()
  }

  private cancelCollapse(): void {
    clearTimeout(this.timer)
    this.timer = undefined
  }

  private scheduleCollapse(): void {
    this.timer ??= setTimeout(async () => {
      await this.window.resize(32, 66, { isDraggable: true })
      this.timer = undefined
    }, collapseDelay)
  }
}
