import { flag, integer, object, recordOf, required, text, validationError } from '../../src/core/json/Codec'
import { limitJsonSize } from '../../src/core/json/limitJsonSize'
import {
  channelFullCloseCode,
  rejectedCloseCode,
  type ToSignalingServer,
} from '../../src/platform/rtc/protocol'
import type { Backend } from '../Backend'
import type { ClientConnection, ConnectionHandler } from '../Sockets'
import type { Participant, VoiceChannels, VoiceConnection } from './VoiceChannels'

const messageFields = {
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
export function voiceSocketRoutes({ sockets }: Backend, channels: VoiceChannels): void {
  sockets.serve('/rtc', { maxMessageBytes: 64_000, pingInterval: 5000 }, (wire) =>
    handleConnection(wire, channels),
  )
}

function handleConnection(wire: ClientConnection, channels: VoiceChannels): ConnectionHandler {
  let place: Participant | undefined
  const line: VoiceConnection = {
    send: (message) => wire.send(message instanceof Uint8Array ? message : JSON.stringify(message)),
    reject(isFull = false) {
      // What still comes is nobody's.
      place = undefined
      wire.close(isFull ? channelFullCloseCode : rejectedCloseCode)
    },
  }
  return {
    handleMessage(text) {
      const message = parseMessage(text)
      if (message?.kind === 'ping') {
        line.send({ kind: 'pong', heard: place ? channels.acknowledge(line, place, message.heard) : 0 })
      } else if (message?.kind === 'join' && !place) {
        const { channelId, userId, token, stay, heard } = message
        if (channels.join(line, { channelId, userId }, token, stay, heard)) place = { channelId, userId }
      } else if (message?.kind === 'signal' && place) {
        channels.forwardSignal(line, place, message.to, message.signal)
      } else if (message?.kind === 'caption' && place) {
        channels.listener.onCaption(place, message.text, message.isFinal)
      }
    },
    // 1000 is who has hung up, 1001 who has closed the page.
    handleClose: (code) => place && channels.hangUp(line, place, code === 1000 || code === 1001),
  }
}

/** Undefined for what no client of ours would say. */
function parseMessage(json: string): ToSignalingServer | undefined {
  try {
    const message = limitJsonSize(JSON.parse(json))
    const shape =
      Object.hasOwn(messageFields, message?.kind) && messageFields[message.kind as keyof typeof messageFields]
    return shape && !validationError(recordOf(shape), message) ? message : undefined
  } catch {
    return undefined
  }
}
