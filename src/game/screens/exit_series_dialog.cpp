/*
 * Waits for the exit from the series and passes on its success.
 */
#include "exit_series_dialog.h"

#include "room/tournament_series_actions.h"

namespace client {

Task<bool> ExitSeriesDialog::DoAction() {
  OperationResult result = co_await _series->ExitSeries();
  co_return result.Success;
}

}  // namespace client
