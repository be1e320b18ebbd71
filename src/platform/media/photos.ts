/** The phone's own ways to a photo. Call them from a tap; they need no permission, as the user hands the photo over. */
export const photos = {
  /** Opens the phone's gallery. Empty when the user picked nothing; it can't be kept from giving more than one wants. */
  pick: ({ several }: { several: boolean }): Promise<File[]> =>
    openFilePicker((input) => {
      input.multiple = several
    }),

  /** Where it is false, `take` offers the choice of a file. */
  get hasCameraApp(): boolean {
    return /Android|iPhone|iPad/.test(navigator.userAgent)
  },

  /** Opens the phone's camera app. */
  async takePhoto(): Promise<File | undefined> {
    const taken = await openFilePicker((input) => {
      input.capture = 'environment'
    })
    return taken[0]
  },
}

function openFilePicker(prepare: (input: HTMLInputElement) => void): Promise<File[]> {
  return new Promise((resolve) => {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = 'image/*'
    prepare(input)
    const end = () => {
      input.remove()
      resolve([...(input.files ?? [])])
    }
    input.addEventListener('change', end)
    input.addEventListener('cancel', end)
    // It has to lie in the page: a phone short of memory may otherwise drop it while the camera is open.
    input.hidden = true
    document.body.append(input)
    input.click()
  })
}
