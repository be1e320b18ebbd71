/** Letters of scripts that put no space between a word and what follows, be it another word or an ending. */
export const unspacedScriptLetter = /[\p{sc=Han}\p{sc=Hira}\p{sc=Kana}\p{sc=Hang}\p{sc=Thai}ー]/u
