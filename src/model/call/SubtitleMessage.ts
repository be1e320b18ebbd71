import { PbfReader, PbfWriter } from 'pbf'

/** A live caption that the transcription service sends to everyone in a call. */
export interface SubtitleMessage {
  /** The speaker's id in the voice channel. */
  uid: number
  words: SubtitleWord[]
  /** Language code such as "pt-BR". Empty if unknown. */
  culture: string
}

export interface SubtitleWord {
  /** The whole sentence so far. Replaces the previous version. */
  text: string
  isFinal: boolean
}

/** Field numbers of the Protocol Buffers message. All other fields are ignored. */
const fieldNumbers = { uid: 4, words: 10, culture: 15 }
const wordFieldNumbers = { text: 1, isFinal: 4 }

export function decodeSubtitleMessage(bytes: Uint8Array): SubtitleMessage {
  return new PbfReader(bytes).readFields<SubtitleMessage>(
    (field, message, reader) => {
      if (field === fieldNumbers.uid) message.uid = reader.readVarint(true)
      if (field === fieldNumbers.words)
        message.words.push(reader.readMessage(decodeWord, { text: '', isFinal: false }))
      if (field === fieldNumbers.culture) message.culture = reader.readString()
    },
    { uid: 0, words: [], culture: '' },
  )
}

export function encodeSubtitleMessage({ uid, words, culture }: SubtitleMessage): Uint8Array {
  const writer = new PbfWriter()
  writer.writeVarintField(fieldNumbers.uid, uid)
  for (const word of words) writer.writeMessage(fieldNumbers.words, encodeWord, word)
  writer.writeStringField(fieldNumbers.culture, culture)
  return writer.finish()
}

function decodeWord(field: number, word: SubtitleWord, reader: PbfReader): void {
  if (field === wordFieldNumbers.text) word.text = reader.readString()
  if (field === wordFieldNumbers.isFinal) word.isFinal = reader.readBoolean()
}

function encodeWord({ text, isFinal }: SubtitleWord, writer: PbfWriter): void {
  writer.writeStringField(wordFieldNumbers.text, text)
  writer.writeBooleanField(wordFieldNumbers.isFinal, isFinal)
}
