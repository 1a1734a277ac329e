#pragma once

#include "ui/framework/confirm_action_dialog.h"

namespace client {

class TournamentSeriesActions;

/// The dialog that asks for confirmation before the player leaves a tournament series.
class ExitSeriesDialog : public ConfirmActionDialog {
 private:
  Task<bool> DoAction() override;

  Inject<TournamentSeriesActions> _series;
};

}  // namespace client
