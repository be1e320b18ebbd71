/** So long nothing may move, in milliseconds. */
const patience = 30_000

/**
 * Stores a file at this address. Resolves to the status of the answer; undefined when there was none, as on a line that
 * has gone dead. However slow it is, a file that still moves goes on.
 */
export function putFile(address: string, file: Blob, type: string): Promise<number | undefined> {
  return new Promise((resolve) => {
    // `fetch` doesn't tell how far it is.
    const request = new XMLHttpRequest()
    let timer: ReturnType<typeof setTimeout>
    const wait = () => {
      clearTimeout(timer)
      timer = setTimeout(() => request.abort(), patience)
    }
    request.upload.onprogress = wait
    request.onloadend = () => {
      clearTimeout(timer)
      resolve(request.status || undefined)
    }
    request.open('PUT', address)
    request.setRequestHeader('Content-Type', type)
    request.send(file)
    wait()
  })
}
