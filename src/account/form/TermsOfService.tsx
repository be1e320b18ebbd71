import { observer } from 'mobx-react-lite'
import { Api } from '../../core/environment/Api'
import { S } from '../../l10n/S'
import { openUrl } from '../../ui/media/web/openUrl'
import { RichTextWithLinks } from '../../ui/widgets/RichTextWithLinks'
import styles from './TermsOfService.module.css'

/** Note that users accept the terms by signing in, with links to the terms and the privacy policy. */
export const TermsOfService = observer(function TermsOfService() {
  const termsOfService = S.current.termsOfService
  const privacyPolicy = S.current.privacyPolicy
  return (
    <p className={styles.terms}>
      <RichTextWithLinks
        text={S.current.bySigningInYouAreAgreeingToTheTermsOfServiceAndPrivacyPolicy(
          termsOfService,
          privacyPolicy,
        )}
        links={
          new Map([
            [termsOfService, () => openUrl({ url: Api.termsUrl, title: termsOfService })],
            [privacyPolicy, () => openUrl({ url: Api.privacyUrl, title: privacyPolicy })],
          ])
        }
      />
    </p>
  )
})
