import { observer, useLocalObservable } from 'mobx-react-lite'
import { useState } from 'react'
import { locator } from '../../../core/ServiceLocator'
import { DBManager } from '../../../database/DBManager'
import { fileCache } from '../../../platform/files/FileCache'
import { localFiles } from '../../../platform/files/localFiles'
import { FileUtils } from '../../../ui/media/download/FileUtils'
import { PhotoUtils } from '../../../ui/media/PhotoUtils'
import { photoLibrary } from '../../../ui/media/picker/photoLibrary'
import type { MixedMediaItem } from '../../../ui/media/preview/MixedMediaItem'
import {
  ImageUploadUtilGroupChat,
  type UploadedFile,
  type UploadFailure,
} from '../../../ui/media/upload/ImageUploadUtilGroupChat'
import { ImageViewerDialog } from '../../../ui/media/viewer/ImageViewerDialog'
import { openWebPage } from '../../../ui/media/web/openWebPage'
import { chatMixedMediaViewerDialog, imageEditPage, imagePickerPage } from '../../../ui/pages'
import { picture } from '../../../ui/pictures/picture'
import { CustomButton } from '../../../ui/widgets/CustomButton'
import { NetworkImage } from '../../../ui/widgets/images/NetworkImage'
import { Piece } from '../Exhibit'

const items = (['group_chat_empty', 'bg_login', 'ic_default_user_avatar'] as const).map((name) => ({
  url: picture(name),
}))
const download = () =>
  new FileUtils().downloadFile({ fileName: 'zorvi:drawing.svg', url: `${location.origin}${items[0]!.url}` })
const upload = new ImageUploadUtilGroupChat()
// Tests ask it without a view.
Object.assign(window, { fileCache })

const ways: Record<string, (found: (paths: string[]) => void) => void> = {
  'Fill three places': (found) =>
    void imagePickerPage.open({
      maxCount: 3,
      initialImages: items.map(({ url }) => url),
      onSelected: found,
    }),
  'One photo': (found) => PhotoUtils.openAlbumAndCamera(found),
  'Up to nine': (found) => PhotoUtils.getPhoto(async (files) => found(await photoLibrary.add(files))),
  Camera: (found) => PhotoUtils.takePhoto(async (files) => found(await photoLibrary.add(files))),
}

const pages: Record<string, () => void> = {
  'Look at three': () => void ImageViewerDialog.show(items, 0),
  'Do something with one': () => ImageViewerDialog.showToEdit(items, 1, () => void download()),
  'What was found': () =>
    void chatMixedMediaViewerDialog.open({ items: found, initialIndex: 1, title: 'Drawings of this app' }),
  'Edit one': () => void imageEditPage.open({ item: items[1]!, kind: 'slide' }),
  Download: download,
  'A page of ours': () => openWebPage({ url: `${location.origin}/subscription/faq`, title: 'Questions' }),
  'A page of others': () => openWebPage({ url: 'example.com' }),
}

const found: MixedMediaItem[] = [
  ...items.map(({ url }) => ({
    type: 'image' as const,
    image: { url, title: 'Drawing', source: 'Example', sourceUrl: 'https://example.com/page' },
  })),
  {
    type: 'video',
    video: {
      url: '',
      thumbnail: items[1]!.url,
      domain: 'YouTube',
      originUrl: 'https://www.youtube.com/watch?v=aB3_-fghijk',
    },
  },
]

const button = { type: 'outlined', borderWidth: 1, padding: [8, 16] } as const

/** Photos find their way to the stand-in and back; sign in first. */
const Photos = observer(function Photos() {
  const sent = useLocalObservable(() => ({
    texts: [] as string[],
    urls: [] as string[],
    say(text: string, url = '') {
      sent.texts.push(text)
      if (url) sent.urls.push(url)
    },
  }))
  // Remembers the photos; the home page, which starts it otherwise, is not open here.
  useState(() => locator.put(DBManager, () => new DBManager()))
  const failed = ({ fileName, message }: UploadFailure) => sent.say(`${fileName}: ${message}`)
  const stored = ({ fileName, fileUrl, thumbnailUrl }: UploadedFile) =>
    sent.say(`${fileName} is stored`, thumbnailUrl || fileUrl)
  const send = (paths: string[]) => upload.uploadMultipleFiles(paths, failed, stored)
  const sendEmpty = () => upload.uploadSingleFile(localFiles.add(new Blob([]), 'empty.png'), failed, stored)

  return (
    <>
      <Piece name="Photos are uploaded as soon as they are chosen">
        {Object.entries(ways).map(([label, open]) => (
          <CustomButton key={label} {...button} onPressed={() => open(send)}>
            {label}
          </CustomButton>
        ))}
        <CustomButton {...button} onPressed={sendEmpty}>
          An empty file
        </CustomButton>
      </Piece>
      <Piece name="What has come back">
        {sent.urls.map((url) => (
          <NetworkImage key={url} url={url} width={80} height={80} radius={12} placeholder={null} />
        ))}
        <p>{sent.texts.join(', ')}</p>
      </Piece>
      <Piece name="Pages">
        {Object.entries(pages).map(([label, open]) => (
          <CustomButton key={label} {...button} onPressed={open}>
            {label}
          </CustomButton>
        ))}
      </Piece>
    </>
  )
})

export const exhibit = { title: 'Photos and files', render: () => <Photos /> }
