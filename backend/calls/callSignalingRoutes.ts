/*
 * Translates between the WebSocket at `/rtc` and the signaling server. Each socket gets its own
 * handler, which remembers the participant once a join has succeeded; signals and captions count
 * only from then on. Incoming text is parsed and checked against the fields of its kind, and
 * whatever doesn't fit is dropped without an answer.
 */
import { flag, integer, object, recordOf, required, text, validationError } from '../../src/core/json/Codec'
import { sanitizeJson } from '../../src/core/json/sanitizeJson'
import {
  channelFullCloseCode,
  rejectedCloseCode,
  type ToSignalingServer,
} from '../../src/platform/rtc/protocol'
import type { Backend } from '../Backend'
import type { ClientConnection, ConnectionHandler } from '../WebSocketRouter'
import type { Participant, SignalingConnection, SignalingServer } from './SignalingServer'

/**
 * Keyed by the message's `kind`. A kind without an entry here is ignored, so a new one needs its
 * fields listed first.
 */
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

/** Serves signaling and captions at `/rtc`. The audio goes from peer to peer. */
export function callSignalingRoutes({ sockets }: Backend, signalingServer: SignalingServer): void {
  sockets.serve('/rtc', { maxMessageBytes: 64_000, pingInterval: 5000 }, (connection) =>
    handleConnection(connection, signalingServer),
  )
}

function handleConnection(connection: ClientConnection, signalingServer: SignalingServer): ConnectionHandler {
  let participant: Participant | undefined
  // One object per socket, handed over with every call, so that it also identifies the connection.
  const signalingConnection: SignalingConnection = {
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
      // Pings are answered even before a join, with 0 as no signals have been received from a
      // participant yet.
      if (message?.kind === 'ping') {
        signalingConnection.send({
          kind: 'pong',
          heard: participant
            ? signalingServer.acknowledge(signalingConnection, participant, message.heard)
            : 0,
        })
      } else if (message?.kind === 'join' && !participant) {
        const { channelId, userId, token, stay, heard } = message
        // Set only after the server has accepted the join, so a rejected client stays without a
        // participant and its signals and captions are ignored.
        if (signalingServer.join(signalingConnection, { channelId, userId }, token, stay, heard))
          participant = { channelId, userId }
      } else if (message?.kind === 'signal' && participant) {
        signalingServer.forwardSignal(signalingConnection, participant, message.to, message.signal)
      } else if (message?.kind === 'caption' && participant) {
        signalingServer.listener.onCaption(participant, message.text, message.isFinal)
      }
    },
    handleClose(code) {
      // Any other code, such as 1006 for a connection that broke off, counts as a lost connection
      // and not as a farewell. After a rejection there is no participant, so nothing is reported
      // at all.
      const hasHungUp = code === normalCloseCode || code === pageClosedCloseCode
      if (participant) signalingServer.handleClose(signalingConnection, participant, hasHungUp)
    },
  }
}

/** Returns undefined for an invalid message. */
function parseMessage(json: string): ToSignalingServer | undefined {
  try {
    const message = sanitizeJson(JSON.parse(json))
    // `hasOwn` keeps inherited names such as `toString` from passing as a kind. For JSON `null`
    // the kind is undefined, which has no entry either.
    const fields =
      Object.hasOwn(messageFields, message?.kind) && messageFields[message.kind as keyof typeof messageFields]
    return fields && !validationError(recordOf(fields), message) ? message : undefined
  } catch {
    return undefined
  }
}
