/*
 * Puts a `page` object on `window` that joins voice calls through a signaling socket and connects
 * the members with WebRTC. A caller sends an offer to each member already present, and an
 * answering member creates its connection when the offer arrives. Both sides share `joinCall`,
 * which keeps one connection per user.
 */
import type { FromSignalingServer, ToSignalingServer, WebRtcSignal } from '../../src/platform/rtc/protocol'
import type { VoiceChannelTarget } from '../../src/platform/rtc/VoiceChannel'

/** Joins calls with nothing but the WebRTC connections. */
const page = {
  /** Joins a call and connects to all its members. */
  async joinAndCall(signalingUrl: string, channel: VoiceChannelTarget): Promise<void> {
    const call = await joinCall(signalingUrl, channel)
    // Doesn't wait for the connections, so the promise resolves before they are established.
    for (const userId of call.others) void call.connectTo(userId)
  },

  /** Joins a call as several members, who wait for others to connect. */
  async joinAndAnswer(signalingUrl: string, channels: VoiceChannelTarget[]): Promise<void> {
    // One after another, so each member has joined before the next one does.
    for (const channel of channels) await joinCall(signalingUrl, channel)
  },
}
export type CallPage = typeof page

/**
 * Keeps the promise rather than the stream, so that joins at the same time share one request.
 */
let microphone: Promise<MediaStream> | undefined

async function joinCall(signalingUrl: string, channel: VoiceChannelTarget) {
  microphone ??= navigator.mediaDevices.getUserMedia({ audio: true })
  const stream = await microphone
  const socket = new WebSocket(signalingUrl)
  const send = (message: ToSignalingServer) => socket.send(JSON.stringify(message))
  const connections = new Map<number, RTCPeerConnection>()
  const createConnection = (userId: number) => {
    const connection = new RTCPeerConnection()
    connections.set(userId, connection)
    // The browser reports a null candidate when it has found them all, which isn't sent.
    connection.onicecandidate = ({ candidate }) =>
      candidate && send({ kind: 'signal', to: userId, signal: { candidate: candidate.toJSON() } })
    connection.ontrack = ({ track }) => {
      const audio = new Audio()
      audio.srcObject = new MediaStream([track])
      void audio.play()
    }
    // Added before any description is created, so that offers and answers include the audio.
    connection.addTrack(stream.getAudioTracks()[0]!, stream)
    return connection
  }
  const sendDescription = async (userId: number, connection: RTCPeerConnection) => {
    // Without an argument, the browser creates an offer or an answer, whichever the connection's
    // state calls for.
    await connection.setLocalDescription()
    send({ kind: 'signal', to: userId, signal: { description: connection.localDescription!.toJSON() } })
  }
  const handleSignal = async (userId: number, signal: WebRtcSignal) => {
    // An offer from a new member finds no connection yet, while answers and candidates use the
    // existing one.
    const connection = connections.get(userId) ?? createConnection(userId)
    if ('candidate' in signal) return connection.addIceCandidate(signal.candidate)
    await connection.setRemoteDescription(signal.description)
    if (signal.description.type === 'offer') await sendDescription(userId, connection)
  }
  // Signals are handled strictly in order, because a candidate can't be added before the remote
  // description is set, which takes time.
  let signalQueue = Promise.resolve()
  const others = await new Promise<number[]>((resolve) => {
    socket.onopen = () => send({ kind: 'join', ...channel, stay: crypto.randomUUID(), heard: 0 })
    socket.onmessage = ({ data }) => {
      const message: FromSignalingServer = JSON.parse(data)
      if (message.kind === 'joined') resolve(message.others.map(({ userId }) => userId))
      if (message.kind === 'signal')
        signalQueue = signalQueue.then(() => handleSignal(message.from, message.signal))
    }
  })
  return { others, connectTo: (userId: number) => sendDescription(userId, createConnection(userId)) }
}

Object.assign(window, { page })
