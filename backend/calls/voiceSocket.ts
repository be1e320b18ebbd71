import type { WebSocket } from 'ws'
import { faultIn, flag, integer, object, recordOf, required, text } from '../../src/core/json/Codec'
import { full, refused, type ToMeetingPoint } from '../../src/platform/rtc/protocol'
import type { Backend } from '../Backend'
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
  sockets.serve('/rtc', { largestMessage: 64_000, pulse: 5000 }, (connection) => serve(connection, channels))
}

function serve(connection: WebSocket, channels: VoiceChannels): void {
  let place: Place | undefined
  const line: Line = {
    tell: (message) => connection.send(message instanceof Uint8Array ? message : JSON.stringify(message)),
    refuse(isFull = false) {
      // What still comes is nobody's.
      place = undefined
      connection.close(isFull ? full : refused)
    },
  }
  connection.on('message', (data) => {
    const message = read(String(data))
    if (message?.kind === 'ping') {
      line.tell({ kind: 'pong', heard: place ? channels.confirm(line, place, message.heard) : 0 })
    } else if (message?.kind === 'join' && !place) {
      const { channelId, userId, token, stay, heard } = message
      if (channels.join(line, { channelId, userId }, token, stay, heard)) place = { channelId, userId }
    } else if (message?.kind === 'signal' && place) channels.signal(line, place, message.to, message.signal)
    else if (message?.kind === 'caption' && place) {
      channels.listener.said(place, message.text, message.isFinal)
    }
  })
  // 1000 is who has hung up, 1001 who has closed the page.
  connection.on('close', (code) => place && channels.hangUp(line, place, code === 1000 || code === 1001))
}

/** Undefined for what no client of ours would say. */
function read(json: string): ToMeetingPoint | undefined {
  try {
    const message = JSON.parse(json)
    const shape = Object.hasOwn(shapes, message?.kind) && shapes[message.kind as keyof typeof shapes]
    return shape && !faultIn(recordOf(shape), message) ? message : undefined
  } catch {
    return undefined
  }
}
