import { PbfReader, PbfWriter } from 'pbf'

/** What the transcription service tells everybody in a call: what somebody has said so far. */
export interface SubtitleMessage {
  /** The speaker's number in the voice channel. */
  uid: number
  words: SubtitleWord[]
  /** The language, as in "pt-BR"; empty when the service doesn't say. */
  culture: string
}

export interface SubtitleWord {
  /** The whole sentence until now, in place of what was told of it before. */
  text: string
  isFinal: boolean
}

/** Protocol buffers, of which only these fields matter here. */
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
