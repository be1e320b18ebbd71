/*
 * Tells the user that signing in with Google isn't possible on this device, with a single button
 * that closes the dialog.
 */
import { navigator } from '../../core/navigator/Navigator'
import { DialogButtons, dialogButton } from '../../ui/dialogs/DialogButtons'
import { DialogPage } from '../../ui/dialogs/DialogPage'
import { MessageCard } from '../../ui/dialogs/MessageCard'
import { CustomButton } from '../../ui/widgets/CustomButton'
import styles from './NoGoogleDialog.module.css'

/** This phone offers no sign-in with Google. */
export function NoGoogleDialog() {
  // The texts are literals instead of entries of `S`, so they stay English whatever the interface
  // language is. The button pops without a value, so whoever opened the dialog gets no answer from
  // it.
  return (
    <DialogPage>
      <MessageCard>
        <h2 className={styles.title}>Reminder information</h2>
        <p className={styles.text}>
          Detected that your device does not have Google Play services installed, unable to login in using
          Google
        </p>
        <DialogButtons>
          <CustomButton {...dialogButton.confirm} onPressed={() => navigator.pop()}>
            Confirm
          </CustomButton>
        </DialogButtons>
      </MessageCard>
    </DialogPage>
  )
}
