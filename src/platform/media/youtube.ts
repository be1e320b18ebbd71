const youtubeOrigin = 'https://www.youtube-nocookie.com'
const messageSender = { id: 1, channel: 'widget' }
const videoId = /^[\w-]{11}$/
const playingPattern = /"playerState":1\b|"onStateChange","info":1\b/

/** The film that a link leads to; undefined for any other link. */
export function youtubeId(link = ''): string | undefined {
  if (!link.includes('http')) return videoId.test(link) ? link : undefined
  const found =
    /^https:\/\/(?:(?:(?:www|m|music)\.)?youtube\.com\/(?:watch\?(?:\S*&)?v=|shorts\/|embed\/)|www\.youtube-nocookie\.com\/embed\/|youtu\.be\/)([\w-]{11})(?![\w-])/.exec(
      link.trim(),
    )
  return found?.[1]
}

/** A page that plays the film at once and again and again, without controls. */
export function youtubeEmbedUrl(id: string): string {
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

/** Once `followYoutube` has told that the player is there. */
export function setYoutubePlaying(frame: HTMLIFrameElement, isPlaying: boolean): void {
  const order = { ...messageSender, event: 'command', func: isPlaying ? 'playVideo' : 'pauseVideo', args: [] }
  frame.contentWindow?.postMessage(JSON.stringify(order), youtubeOrigin)
}

/** Tells how the film in this frame comes along; nothing, where its site can't be reached. Returns the way to stop. */
export function observeYoutubePlayer(
  frame: HTMLIFrameElement,
  onState: (state: YoutubeState) => void,
): () => void {
  const listening = new AbortController()
  const { signal } = listening
  const greeting = JSON.stringify({ ...messageSender, event: 'listening' })
  frame.addEventListener('load', () => frame.contentWindow?.postMessage(greeting, youtubeOrigin), { signal })
  let hasStarted = false
  const heard = ({ source, data }: MessageEvent) => {
    if (source !== frame.contentWindow || typeof data !== 'string') return
    // Most of what it tells afterwards is only how far it is.
    hasStarted ||= playingPattern.test(data)
    if (data.includes('"onError"')) onState('failed')
    else onState(hasStarted ? 'started' : 'ready')
  }
  window.addEventListener('message', heard, { signal })
  return () => listening.abort()
}
