/*
 * Tries out choosing, uploading, viewing, editing and downloading photos. Each picker hands its
 * paths to uploadPhotos, and the uploader reports every file through onUploaded or onFailed. Both
 * write to one observable store, whose changes re-render the list of results and pictures. The
 * page buttons are independent of this and work on three drawings of the app and a made-up list of
 * search results.
 */
import { observer, useLocalObservable } from 'mobx-react-lite'
import { useState } from 'react'
import { locator } from '../../../core/ServiceLocator'
import { DBManager } from '../../../database/DBManager'
import { fileCache } from '../../../platform/files/FileCache'
import { localFiles } from '../../../platform/files/localFiles'
import { FileUtils } from '../../../ui/media/download/FileUtils'
import { PhotoUtils } from '../../../ui/media/PhotoUtils'
import { importedPhotos } from '../../../ui/media/picker/importedPhotos'
import type { MixedMediaItem } from '../../../ui/media/preview/MixedMediaItem'
import {
  ImageUploadUtilGroupChat,
  type UploadedFile,
  type UploadFailure,
} from '../../../ui/media/upload/ImageUploadUtilGroupChat'
import { ImageViewerDialog } from '../../../ui/media/viewer/ImageViewerDialog'
import { openUrl } from '../../../ui/media/web/openUrl'
import { editImageOnDesktopPage, multiPhotoPickerPage, reportMediaViewer } from '../../../ui/pages'
import { svgUrl } from '../../../ui/pictures/svgUrl'
import { CustomButton } from '../../../ui/widgets/CustomButton'
import { NetworkImage } from '../../../ui/widgets/images/NetworkImage'
import { Example } from '../Exhibit'

const sampleImages = (['group_chat_empty', 'bg_login', 'ic_default_user_avatar'] as const).map((name) => ({
  url: svgUrl(name),
}))
/**
 * The origin is put in front as plain text, so this relies on svgUrl returning a path that begins
 * with a slash. The colon in the file name is a character that some file systems don't allow.
 */
const downloadImage = () =>
  new FileUtils().downloadFile({
    fileName: 'zorvi:drawing.svg',
    url: `${location.origin}${sampleImages[0]!.url}`,
  })
const imageUploader = new ImageUploadUtilGroupChat()
// Browser tests call the cache directly.
Object.assign(window, { fileCache })

/**
 * Each entry opens a picker and passes paths to onPicked. The album and the camera behind getPhoto
 * and takePhoto deliver files instead, which importedPhotos.add has to turn into paths first.
 */
const pickers: Record<string, (onPicked: (paths: string[]) => void) => void> = {
  'Fill three places': (onPicked) =>
    void multiPhotoPickerPage.open({
      maxCount: 3,
      initialImages: sampleImages.map(({ url }) => url),
      onSelected: onPicked,
    }),
  'One photo': (onPicked) => PhotoUtils.openAlbumAndCamera(onPicked),
  'Up to nine': (onPicked) => PhotoUtils.getPhoto(async (files) => onPicked(await importedPhotos.add(files))),
  Camera: (onPicked) => PhotoUtils.takePhoto(async (files) => onPicked(await importedPhotos.add(files))),
}

/**
 * Start indexes count from zero, so 'View and edit one' begins with the second drawing. foundMedia
 * is declared further down, which works because it is read only when the button is pressed, after
 * the module has loaded.
 */
const pageOpeners: Record<string, () => void> = {
  'Look at three': () => void ImageViewerDialog.show(sampleImages, 0),
  'View and edit one': () => ImageViewerDialog.showToEdit(sampleImages, 1, () => void downloadImage()),
  'Search results': () =>
    void reportMediaViewer.open({
      items: foundMedia,
      initialIndex: 1,
      title: 'Illustrations of this app',
    }),
  'Edit one': () => void editImageOnDesktopPage.open({ item: sampleImages[1]!, kind: 'slide' }),
  Download: downloadImage,
  'A page of ours': () => openUrl({ url: `${location.origin}/subscription/faq`, title: 'Questions' }),
  'A page of others': () => openUrl({ url: 'example.com' }),
}

/**
 * Three images followed by one video, which has no file URL of its own, only a thumbnail and the
 * address of its page.
 */
const foundMedia: MixedMediaItem[] = [
  ...sampleImages.map(({ url }) => ({
    type: 'image' as const,
    image: { url, title: 'Drawing', source: 'Example', sourceUrl: 'https://example.com/page' },
  })),
  {
    type: 'video',
    video: {
      url: '',
      thumbnail: sampleImages[1]!.url,
      domain: 'YouTube',
      originUrl: 'https://www.youtube.com/watch?v=aB3_-fghijk',
    },
  },
]

const buttonProps = { type: 'outlined', borderWidth: 1, padding: [8, 16] } as const

/** Uploads photos to the demo back end and loads them from there. Only works while signed in. */
const PhotoUploadExample = observer(function PhotoUploadExample() {
  // Lives as long as the component, so leaving the exhibit clears the results.
  const uploads = useLocalObservable(() => ({
    texts: [] as string[],
    urls: [] as string[],
    // Refers to `uploads` by name instead of `this`, so it doesn't depend on how it is called.
    // Without a URL only the text is added, which is how failures show up in the sentence but not
    // among the pictures.
    addResult(text: string, url = '') {
      uploads.texts.push(text)
      if (url) uploads.urls.push(url)
    },
  }))
  // Stores the uploaded photos. Usually the home page starts this service, but it isn't open here.
  useState(() => locator.put(DBManager, () => new DBManager()))
  const onFailed = ({ fileName, message }: UploadFailure) => uploads.addResult(`${fileName}: ${message}`)
  // An empty or absent thumbnail falls back to the file itself.
  const onUploaded = ({ fileName, fileUrl, thumbnailUrl }: UploadedFile) =>
    uploads.addResult(`${fileName} is stored`, thumbnailUrl || fileUrl)
  // The callbacks are passed in the order failure, then success, here and for the single file
  // below.
  const uploadPhotos = (paths: string[]) => imageUploader.uploadMultipleFiles(paths, onFailed, onUploaded)
  // A blob of zero bytes with an image's name goes through the same upload path as a chosen photo,
  // so its outcome is listed like any other.
  const uploadEmptyFile = () =>
    imageUploader.uploadSingleFile(localFiles.add(new Blob([]), 'empty.png'), onFailed, onUploaded)

  return (
    <>
      <Example name="Photos are uploaded as soon as they are chosen">
        {Object.entries(pickers).map(([label, open]) => (
          <CustomButton key={label} {...buttonProps} onPressed={() => open(uploadPhotos)}>
            {label}
          </CustomButton>
        ))}
        <CustomButton {...buttonProps} onPressed={uploadEmptyFile}>
          An empty file
        </CustomButton>
      </Example>
      <Example name="Uploaded photos">
        {uploads.urls.map((url) => (
          <NetworkImage key={url} url={url} width={80} height={80} radius={12} placeholder={null} />
        ))}
        <p>{uploads.texts.join(', ')}</p>
      </Example>
      <Example name="Pages">
        {Object.entries(pageOpeners).map(([label, open]) => (
          <CustomButton key={label} {...buttonProps} onPressed={open}>
            {label}
          </CustomButton>
        ))}
      </Example>
    </>
  )
})

export const exhibit = { title: 'Photos and files', render: () => <PhotoUploadExample /> }
