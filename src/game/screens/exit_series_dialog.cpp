#include "exit_series_dialog.h"

#include "room/tournament_series_actions.h"

namespace client {

Task<bool> ExitSeriesDialog::DoAction() { return _series->ExitSeries(); }

}  // namespace client
