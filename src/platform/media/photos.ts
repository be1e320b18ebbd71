/** Opens the phone's gallery or camera app. Needs a tap but no permission, because the user picks the photo. */
export const photos = {
  /** Resolves to an empty list if the user cancels. The number of photos can't be limited. */
  pick: ({ multiple }: { multiple: boolean }): Promise<File[]> =>
    openFilePicker((input) => {
      input.multiple = multiple
    }),

  /** If false, `takePhoto` opens a file picker instead of a camera. */
  get hasCameraApp(): boolean {
    return /Android|iPhone|iPad/.test(navigator.userAgent)
  },

  async takePhoto(): Promise<File | undefined> {
    const photos = await openFilePicker((input) => {
      input.capture = 'environment'
    })
    return photos[0]
  },
}

function openFilePicker(configure: (input: HTMLInputElement) => void): Promise<File[]> {
  return new Promise((resolve) => {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = 'image/*'
    configure(input)
    const finish = () => {
      input.remove()
      resolve([...(input.files ?? [])])
    }
    input.addEventListener('change', finish)
    input.addEventListener('cancel', finish)
    // Keep the input in the document: a phone low on memory may otherwise discard it while the camera is open.
    input.hidden = true
    document.body.append(input)
    input.click()
  })
}
