import { expect, test } from 'vitest'
import { ImageEditBrushManager } from './ImageEditBrushManager'

test('records each stroke without repeated points', () => {
  const brush = new ImageEditBrushManager()
  const at = (x: number) => ({ x, y: 0 })
  brush.onPanDown(at(1))
  for (const x of [1, 2, 2, 3]) brush.onPanUpdate(at(x))
  brush.onPanDown(at(9))

  expect(brush.strokes).toEqual([[at(1), at(2), at(3)], [at(9)]])
})
