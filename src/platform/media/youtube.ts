const youtubeOrigin = 'https://www.youtube-nocookie.com'
const messageSender = { id: 1, channel: 'widget' }
const videoId = /^[\w-]{11}$/
const playingPattern = /"playerState":1\b|"onStateChange","info":1\b/

/** Extracts the video id from a YouTube link. Also accepts a bare id. Undefined for any other text. */
export function youtubeId(link = ''): string | undefined {
  if (!link.includes('http')) return videoId.test(link) ? link : undefined
  const match =
    /^https:\/\/(?:(?:(?:www|m|music)\.)?youtube\.com\/(?:watch\?(?:\S*&)?v=|shorts\/|embed\/)|www\.youtube-nocookie\.com\/embed\/|youtu\.be\/)([\w-]{11})(?![\w-])/.exec(
      link.trim(),
    )
  return match?.[1]
}

/** URL of an embedded player that autoplays and loops the video, without controls. */
export function loopingYoutubeUrl(id: string): string {
  const options = {
    autoplay: 1,
    controls: 0,
    disablekb: 1,
    enablejsapi: 1,
    loop: 1,
    playlist: id,
    playsinline: 1,
    rel: 0,
  }
  const query = new URLSearchParams(Object.entries(options).map(([name, value]) => [name, String(value)]))
  return `${youtubeOrigin}/embed/${id}?${query}`
}

export type YoutubeState = 'ready' | 'started' | 'failed'

/** Has no effect until `observeYoutubePlayer` has reported that the player is ready. */
export function setYoutubePlaying(frame: HTMLIFrameElement, isPlaying: boolean): void {
  const command = {
    ...messageSender,
    event: 'command',
    func: isPlaying ? 'playVideo' : 'pauseVideo',
    args: [],
  }
  frame.contentWindow?.postMessage(JSON.stringify(command), youtubeOrigin)
}

/** Reports the player's state, or nothing if YouTube can't be reached. Returns an unsubscribe function. */
export function observeYoutubePlayer(
  frame: HTMLIFrameElement,
  onState: (state: YoutubeState) => void,
): () => void {
  const abortController = new AbortController()
  const { signal } = abortController
  const handshake = JSON.stringify({ ...messageSender, event: 'listening' })
  frame.addEventListener('load', () => frame.contentWindow?.postMessage(handshake, youtubeOrigin), { signal })
  let hasStarted = false
  const handleMessage = ({ source, data }: MessageEvent) => {
    if (source !== frame.contentWindow || typeof data !== 'string') return
    // Most later messages only contain the playback position.
    hasStarted ||= playingPattern.test(data)
    if (data.includes('"onError"')) onState('failed')
    else onState(hasStarted ? 'started' : 'ready')
  }
  window.addEventListener('message', handleMessage, { signal })
  return () => abortController.abort()
}
