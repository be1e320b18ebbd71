import { flag, integer, object, recordOf, required, text, validationError } from '../../src/core/json/Codec'
import { trimJsonInPlace } from '../../src/core/json/trimJsonInPlace'
import {
  channelFullCloseCode,
  rejectedCloseCode,
  type ToSignalingServer,
} from '../../src/platform/rtc/protocol'
import type { Backend } from '../Backend'
import type { ClientConnection, ConnectionHandler } from '../WebSocketRouter'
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

/** After the user has hung up. */
const normalCloseCode = 1000
/** Sent by the browser. */
const pageClosedCloseCode = 1001

/** Serves the app's voice clients at `/rtc`. */
export function voiceSocketRoutes({ sockets }: Backend, channels: VoiceChannels): void {
  sockets.serve('/rtc', { maxMessageBytes: 64_000, pingInterval: 5000 }, (connection) =>
    handleConnection(connection, channels),
  )
}

function handleConnection(connection: ClientConnection, channels: VoiceChannels): ConnectionHandler {
  let participant: Participant | undefined
  const voiceConnection: VoiceConnection = {
    send: (message) => connection.send(message instanceof Uint8Array ? message : JSON.stringify(message)),
    reject({ isFull } = { isFull: false }) {
      // Ignore messages that the rejected client still sends.
      participant = undefined
      connection.close(isFull ? channelFullCloseCode : rejectedCloseCode)
    },
  }
  return {
    handleMessage(text) {
      const message = parseMessage(text)
      if (message?.kind === 'ping') {
        voiceConnection.send({
          kind: 'pong',
          heard: participant ? channels.acknowledge(voiceConnection, participant, message.heard) : 0,
        })
      } else if (message?.kind === 'join' && !participant) {
        const { channelId, userId, token, stay, heard } = message
        if (channels.join(voiceConnection, { channelId, userId }, token, stay, heard))
          participant = { channelId, userId }
      } else if (message?.kind === 'signal' && participant) {
        channels.forwardSignal(voiceConnection, participant, message.to, message.signal)
      } else if (message?.kind === 'caption' && participant) {
        channels.listener.onCaption(participant, message.text, message.isFinal)
      }
    },
    handleClose(code) {
      const hasHungUp = code === normalCloseCode || code === pageClosedCloseCode
      if (participant) channels.handleClose(voiceConnection, participant, hasHungUp)
    },
  }
}

/** Returns undefined for an invalid message. */
function parseMessage(json: string): ToSignalingServer | undefined {
  try {
    const message = trimJsonInPlace(JSON.parse(json))
    const fields =
      Object.hasOwn(messageFields, message?.kind) && messageFields[message.kind as keyof typeof messageFields]
    return fields && !validationError(recordOf(fields), message) ? message : undefined
  } catch {
    return undefined
  }
}
