/*
 * Pushes the slot-filling page, whose code is loaded when it is first rendered.
 */
import { lazy } from 'react'
import { navigator } from '../../../core/navigator/Navigator'
import type { ImagePickerOptions } from './ImagePickerController'

/**
 * `lazy` expects a default export, so the named one is wrapped.
 */
const ImagePickerPageOnlyFilters = lazy(() =>
  import('./ImagePickerPageOnlyFilters').then((module) => ({ default: module.ImagePickerPageOnlyFilters })),
)

/** Lets the user fill `maxCount` places with photos. */
export function openImagePickerPageOnlyFilters(options: ImagePickerOptions): void {
  // The push isn't awaited, and callers get no result from here.
  void navigator.push({
    name: '/ImagePickerPageOnlyFilters',
    kind: 'page',
    render: () => <ImagePickerPageOnlyFilters {...options} />,
  })
}
