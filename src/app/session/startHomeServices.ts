import { locator } from '../../core/ServiceLocator'
import { DBManager } from '../../database/DBManager'
import { openNoDatabaseDialog } from '../../ui/dialogs/openNoDatabaseDialog'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'
import { MineInfoLogic } from '../../user/MineInfoLogic'
import { TeenModeLogic } from '../../user/TeenModeLogic'

/** What only a signed-in person needs; it comes with the code of the main tab page, ready before that is drawn. */
export function startHomeServices(): void {
  locator.put(DBManager, () => new DBManager(openNoDatabaseDialog))
  locator.put(ContactPersonDatabaseController, () => new ContactPersonDatabaseController())
  locator.put(MineInfoLogic, () => new MineInfoLogic())
  // Before anything that it restricts is shown.
  locator.put(TeenModeLogic, () => new TeenModeLogic())
}
