// Written by scripts/pictures.ts from public/pictures; do not edit.
export type PictureName =
  | 'icon_load'
