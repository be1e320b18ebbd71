/*
 * Checks that messages in many languages lead to the same replies and reactions as their English
 * counterparts. Each message goes through addEnglishKeywords, and the result is passed to
 * matchReply with the replies of a real scene, or to improviseBeat for small talk. The cases run
 * on the real catalog and vocabulary, so editing a reply, a scene name or a keyword can break
 * them.
 */
import { expect, test } from 'vitest'
import { addEnglishKeywords } from './addEnglishKeywords'
import { games } from './catalog'
import { improviseBeat } from './improviseBeat'
import { availableReplies, matchReply } from './Story'

/** Story, scene, and the reply that the answer in the same column below should match. */
const questions = [
  ['grey-point', 'landing', 'Take the storm lantern'],
  ['grey-point', 'stairs', 'Answer the ship'],
  ['night-baker', 'knead', 'Ask about her sister'],
  ['glass-castle', 'danger', 'Wait, and watch closely'],
  ['glass-castle', 'secret', 'Stay by their side'],
  ['old-captain', 'talk', 'I’m coming with you'],
] as const

// Each row holds a language code and six answers in the order of the questions above, so a new
// question needs a new answer in every row. The fifth Spanish answer, “La perdono”, has to match
// “Stay by their side”.
test.each([
  [
    'es',
    'Cojo la linterna',
    'Contesto al barco',
    'Le pregunto por su hermana',
    'Espero y observo',
    'La perdono',
    '¡Voy contigo!',
  ],
  [
    'pt',
    'Pego a lanterna',
    'Respondo ao navio',
    'Pergunto pela irmã dela',
    'Espero um pouco',
    'Eu perdoo',
    'Vou com você',
  ],
  [
    'fr',
    'Je prends la lanterne',
    'Je réponds au bateau',
    'Je demande pour sa sœur',
    'J’attends',
    'Je lui pardonne',
    'Je viens avec toi',
  ],
  [
    'id',
    'Aku ambil lentera',
    'Jawab kapal itu',
    'Tanya soal kakak perempuan dia',
    'Kita tunggu dulu',
    'Aku maafkan',
    'Aku ikut denganmu',
  ],
  [
    'ms',
    'Saya ambil tanglung itu',
    'Jawab kapal itu',
    'Saya tanya tentang adik perempuan dia',
    'Tunggu dan lihat',
    'Saya maafkan',
    'Saya ikut awak',
  ],
  [
    'fil',
    'Kukunin ko ang parol',
    'Sagutin ang barko',
    'Itanong ang kapatid niya',
    'Maghintay muna',
    'Pinapatawad kita',
    'Sasama ako sa iyo',
  ],
  [
    'vi',
    'Tôi lấy đèn lồng',
    'Trả lời con tàu',
    'Hỏi về chị gái cô ấy',
    'Chờ một chút',
    'Tôi tha thứ',
    'Tôi đi cùng bạn',
  ],
  ['th', 'หยิบตะเกียง', 'ตอบเรือ', 'ถามเรื่องพี่สาว', 'รอดูก่อน', 'ฉันให้อภัย', 'ฉันไปด้วย'],
  [
    'ja',
    'ランタンを取る',
    '船に答える',
    'お姉さんのことを聞いてみる',
    '待って様子を見る',
    '許すよ',
    '一緒に行くよ',
  ],
  ['ko', '등불을 가져갈게', '배에 대답한다', '언니에 대해 물어본다', '기다려 보자', '용서할게', '같이 갈게'],
  ['zh', '拿灯笼', '回答那艘船', '问她姐姐的事', '等一等，看看', '我原谅他', '我陪你去'],
])('matches answers in the language %s to replies', (language, ...answers) => {
  for (const [index, [id, scene, reply]] of questions.entries()) {
    const replies = availableReplies(games.find((game) => game.id === id)!.story.scenes[scene]!, [])
    // Without a match, the optional chaining yields undefined, which fails the comparison. The
    // answer doubles as the failure message, because one test covers six answers and its title
    // only shows the language.
    expect(matchReply(addEnglishKeywords(answers[index]!, language), replies)?.text, answers[index]).toBe(
      reply,
    )
  }
})

test.each([
  ['en', 'Don’t take the storm lantern'],
  ['en', 'I will not take the storm lantern'],
  ['en', 'Never, ever take the lantern'],
  ['en', 'We shouldn’t take the lantern'],
  ['en', 'Let’s not take the lantern'],
  ['en', 'I don’t think we should take the lantern'],
  ['es', 'No cojo la llave'],
  ['es', 'Nunca, jamás cojas la linterna'],
  ['fr', 'Je prends pas la clé'],
  ['ja', '鍵は取らない'],
  ['zh', '我不拿钥匙'],
])('a negated answer matches no reply: %s, %s', (language, answer) => {
  // The first game is grey-point, so this relies on its place at the start of the catalog.
  const replies = availableReplies(games[0]!.story.scenes.landing!, [])
  expect(matchReply(addEnglishKeywords(answer, language), replies)).toBeUndefined()
})

// Punctuation separates the clauses. If a comma stands between two vocabulary matches,
// addEnglishKeywords joins their English keywords with a comma instead of a space, which keeps the
// negation apart from taking the lantern.
test.each([
  ['en', 'Don’t worry, I will take the lantern'],
  ['es', 'No te preocupes, cojo la linterna'],
  ['ja', '心配ない、ランタンを取る'],
  // At the end of a sentence, these words only make it a question.
  ['vi', 'Chúng ta lấy đèn lồng không?'],
  ['ms', 'Kita ambil lentera tak?'],
])('a negation only affects its own clause: %s, %s', (language, answer) => {
  const replies = availableReplies(games[0]!.story.scenes.landing!, [])
  expect(matchReply(addEnglishKeywords(answer, language), replies)?.text).toBe('Take the storm lantern')
})

test('gives the same reaction to small talk in any language', () => {
  const { story } = games[0]!
  // The last argument is 0 in every call, so that only the message and its language differ between
  // two reactions.
  const reactTo = (text: string, language: string) =>
    improviseBeat(story, addEnglishKeywords(text, language), text, 0)
  expect(reactTo('¿Quién eres?', 'es')).toEqual(reactTo('Who are you?', 'en'))
  expect(reactTo('ありがとう', 'ja')).toEqual(reactTo('Thanks', 'en'))
})
