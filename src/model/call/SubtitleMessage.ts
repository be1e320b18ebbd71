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
const fields = { uid: 4, words: 10, culture: 15 }
const wordFields = { text: 1, isFinal: 4 }

export function readSubtitleMessage(bytes: Uint8Array): SubtitleMessage {
  return new PbfReader(bytes).readFields<SubtitleMessage>(
    (field, message, reader) => {
      if (field === fields.uid) message.uid = reader.readVarint(true)
      if (field === fields.words)
        message.words.push(reader.readMessage(readWord, { text: '', isFinal: false }))
      if (field === fields.culture) message.culture = reader.readString()
    },
    { uid: 0, words: [], culture: '' },
  )
}

export function writeSubtitleMessage({ uid, words, culture }: SubtitleMessage): Uint8Array {
  const writer = new PbfWriter()
  writer.writeVarintField(fields.uid, uid)
  for (const word of words) writer.writeMessage(fields.words, writeWord, word)
  writer.writeStringField(fields.culture, culture)
  return writer.finish()
}

function readWord(field: number, word: SubtitleWord, reader: PbfReader): void {
  if (field === wordFields.text) word.text = reader.readString()
  if (field === wordFields.isFinal) word.isFinal = reader.readBoolean()
}

function writeWord({ text, isFinal }: SubtitleWord, writer: PbfWriter): void {
  writer.writeStringField(wordFields.text, text)
  writer.writeBooleanField(wordFields.isFinal, isFinal)
}
