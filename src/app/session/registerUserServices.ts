import { locator } from '../../core/ServiceLocator'
import { DBManager } from '../../database/DBManager'
import { openDatabaseErrorDialog } from '../../ui/dialogs/openDatabaseErrorDialog'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'
import { MineInfoLogic } from '../../user/MineInfoLogic'
import { TeenModeLogic } from '../../user/TeenModeLogic'

/** What only a signed-in person needs; it comes with the code of the main tab page, ready before that is drawn. */
export function registerUserServices(): void {
  locator.put(DBManager, () => new DBManager(openDatabaseErrorDialog))
  locator.put(ContactPersonDatabaseController, () => new ContactPersonDatabaseController())
  locator.put(MineInfoLogic, () => new MineInfoLogic())
  // Before anything that it restricts is shown.
  locator.put(TeenModeLogic, () => new TeenModeLogic())
}
