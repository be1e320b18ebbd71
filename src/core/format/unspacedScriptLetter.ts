/** A letter of a script that puts no blank between a word and what follows it, be it another word or an ending. */
export const unspacedScriptLetter = /[\p{sc=Han}\p{sc=Hira}\p{sc=Kana}\p{sc=Hang}\p{sc=Thai}ー]/u
