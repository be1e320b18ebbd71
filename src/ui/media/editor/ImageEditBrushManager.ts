import { action, makeObservable, observableRef } from 'mobx'

export interface Point {
  x: number
  y: number
}

/** The strokes painted with the brush, oldest first. */
export class ImageEditBrushManager {
  strokes: readonly (readonly Point[])[] = []

  constructor() {
    makeObservable(this, { strokes: observableRef, onPanDown: action, onPanUpdate: action })
  }

  onPanDown(point: Point): void {
    this.strokes = [...this.strokes, [point]]
  }

  onPanUpdate(point: Point): void {
    const stroke = this.strokes.at(-1) ?? []
    const last = stroke.at(-1)
    if (last?.x === point.x && last.y === point.y) return
    this.strokes = [...this.strokes.slice(0, -1), [...stroke, point]]
  }
}
