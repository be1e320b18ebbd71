/*
 * Carries voice messages between a client's socket and the channels. Each wire has one `place`,
 * empty until a join succeeds and again after a refusal; without it pings are answered with 0 and
 * signals and captions are dropped. Text is checked against `shapes` before anything acts on it.
 */
import { faultIn, flag, integer, object, recordOf, required, text } from '../../src/core/json/Codec'
import { withinMeasure } from '../../src/core/json/withinMeasure'
import { full, refused, type ToMeetingPoint } from '../../src/platform/rtc/protocol'
import type { Backend } from '../Backend'
import type { Served, Wire } from '../Sockets'
import type { Line, Place, VoiceChannels } from './VoiceChannels'

const shapes = {
  join: {
    token: required(text),
    channelId: required(text),
    userId: required(integer),
    stay: required(text),
    heard: required(integer),
  },
  signal: { to: required(integer), signal: required(object) },
  caption: { text: required(text), isFinal: required(flag) },
  ping: { heard: required(integer) },
}

/** Serves the app's voice clients at `/rtc`. */
export function serveVoice({ sockets }: Backend, channels: VoiceChannels): void {
  sockets.serve('/rtc', { largestMessage: 64_000, pulse: 5000 }, (wire) => serve(wire, channels))
}

function serve(wire: Wire, channels: VoiceChannels): Served {
  let place: Place | undefined
  // Must stay the same object for the life of the wire: `hangUp` compares it with the connection
  // stored on joining, so the late end of an old wire doesn't remove somebody who is back on a new
  // one.
  const line: Line = {
    tell: (message) => wire.send(message instanceof Uint8Array ? message : JSON.stringify(message)),
    refuse(isFull = false) {
      // What still comes is nobody's.
      place = undefined
      wire.close(isFull ? full : refused)
    },
  }
  return {
    hear(text) {
      const message = read(text)
      if (message?.kind === 'ping') {
        line.tell({ kind: 'pong', heard: place ? channels.confirm(line, place, message.heard) : 0 })
      } else if (message?.kind === 'join' && !place) {
        const { channelId, userId, token, stay, heard } = message
        // A second join on the same wire is ignored while `place` is set; after a failed one it
        // stays empty.
        if (channels.join(line, { channelId, userId }, token, stay, heard)) place = { channelId, userId }
      } else if (message?.kind === 'signal' && place) {
        channels.signal(line, place, message.to, message.signal)
      } else if (message?.kind === 'caption' && place) {
        channels.listener.said(place, message.text, message.isFinal)
      }
    },
    // 1000 is who has hung up, 1001 who has closed the page.
    end: (code) => place && channels.hangUp(line, place, code === 1000 || code === 1001),
  }
}

/** Undefined for what no client of ours would say. */
function read(json: string): ToMeetingPoint | undefined {
  try {
    const message = withinMeasure(JSON.parse(json))
    // Only own keys count, so a `kind` such as `constructor` finds no shape. Broken JSON throws
    // and ends in the `catch`, with the same result.
    const shape = Object.hasOwn(shapes, message?.kind) && shapes[message.kind as keyof typeof shapes]
    return shape && !faultIn(recordOf(shape), message) ? message : undefined
  } catch {
    return undefined
  }
}
