/*
 * Loads one language after another and checks the punctuation, word order and spacing that
 * `phrase` gives to the real texts of that language.
 */
import { afterAll, expect, test } from 'vitest'
import { phrase } from './phrase'
import { S } from './S'

// `S` is shared, so the last language loaded here would otherwise stay active.
afterAll(() => S.load('en'))

test.each<[language: string, question: string, exclaimed: string, command?: string, statement?: string]>([
  ['en', 'Forgot Password?', 'Please wait until the download is completed!', 'GO Game', 'Game Ended'],
  ['es', '¿Olvidaste tu contraseña?', '¡Por favor, espera a que termine la descarga!'],
  ['fr', 'Mot de passe oublié\u00a0?', 'Veuillez attendre la fin du téléchargement\u00a0!'],
  [
    'ja',
    'パスワードをお忘れですか？',
    'ダウンロードが完了するまでお待ちください！',
    'ゲーム開始',
    'ゲーム終了',
  ],
  ['ko', '비밀번호를 잊으셨나요?', '다운로드가 끝날 때까지 기다려 주세요!', '게임 시작', '게임 종료됨'],
  ['zh', '忘记密码？', '请等待下载完成！', '开始游戏', '游戏已结束'],
])('joins texts by the rules of "%s"', async (language, question, exclaimed, command, statement) => {
  // Must finish first, because `phrase` reads the current language at the time of each call.
  await S.load(language)
  expect(phrase.withPunctuation(S.current.forgotPassword, '?')).toBe(question)
  expect(phrase.withPunctuation(S.current.pleaseWaitUntilTheDownloadIsCompleted, '!')).toBe(exclaimed)
  // The Spanish and French rows have no command or statement, so they only check punctuation.
  if (command) expect(phrase.imperative(S.current.goStart, S.current.game)).toBe(command)
  if (statement) expect(phrase.statement(S.current.game, S.current.ended)).toBe(statement)
})
