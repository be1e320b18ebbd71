import type { FromSignalingServer, Signal, ToSignalingServer } from '../../src/platform/rtc/protocol'
import type { VoiceChannelTarget } from '../../src/platform/rtc/VoiceChannel'

/** Connects with others in a call, and does nothing else. */
const page = {
  /** Calls everybody who is there. */
  async joinAndCall(address: string, place: VoiceChannelTarget): Promise<void> {
    const connectTo = await joinCall(address, place)
    for (const userId of connectTo.others) void connectTo.call(userId)
  },

  /** Company for whoever calls them. */
  async joinAndAnswer(address: string, places: VoiceChannelTarget[]): Promise<void> {
    for (const place of places) await joinCall(address, place)
  },
}
export type CallPage = typeof page

let microphone: Promise<MediaStream> | undefined

async function joinCall(address: string, place: VoiceChannelTarget) {
  microphone ??= navigator.mediaDevices.getUserMedia({ audio: true })
  const stream = await microphone
  const socket = new WebSocket(address)
  const say = (message: ToSignalingServer) => socket.send(JSON.stringify(message))
  const connections = new Map<number, RTCPeerConnection>()
  const connect = (userId: number) => {
    const connection = new RTCPeerConnection()
    connections.set(userId, connection)
    connection.onicecandidate = ({ candidate }) =>
      candidate && say({ kind: 'signal', to: userId, signal: { candidate: candidate.toJSON() } })
    connection.ontrack = ({ track }) => {
      const sound = new Audio()
      sound.srcObject = new MediaStream([track])
      void sound.play()
    }
    connection.addTrack(stream.getAudioTracks()[0]!, stream)
    return connection
  }
  const describe = async (userId: number, connection: RTCPeerConnection) => {
    await connection.setLocalDescription()
    say({ kind: 'signal', to: userId, signal: { description: connection.localDescription!.toJSON() } })
  }
  const take = async (userId: number, signal: Signal) => {
    const connection = connections.get(userId) ?? connect(userId)
    if ('candidate' in signal) return connection.addIceCandidate(signal.candidate)
    await connection.setRemoteDescription(signal.description)
    if (signal.description.type === 'offer') await describe(userId, connection)
  }
  let steps = Promise.resolve()
  const others = await new Promise<number[]>((resolve) => {
    socket.onopen = () => say({ kind: 'join', ...place, stay: crypto.randomUUID(), heard: 0 })
    socket.onmessage = ({ data }) => {
      const message: FromSignalingServer = JSON.parse(data)
      if (message.kind === 'joined') resolve(message.others.map(({ userId }) => userId))
      if (message.kind === 'signal') steps = steps.then(() => take(message.from, message.signal))
    }
  })
  return { others, call: (userId: number) => describe(userId, connect(userId)) }
}

Object.assign(window, { page })
