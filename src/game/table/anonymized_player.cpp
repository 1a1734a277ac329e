/*
 * Applies a player record to the animators, the timer and the label in one pass. Null counts as
 * not ready and also clears the timer.
 */
#include "anonymized_player.h"

namespace client {

void AnonymizedPlayer::SetState(const data::RoomUpdatePlayerData* player) {
  bool isReady = player && player->IsReady();
  _animator->Set("IsShow", player != nullptr);
  _timer->SetState(player ? player->Timer : std::nullopt, /*isSelfPlayerTimer=*/false);
  _readyMark->Set("IsShow", isReady);
  _readyLabel->SetText(isReady ? "ui.game_table.caption.anonymized_player_is_ready"
                               : "ui.game_table.caption.anonymized_player_found");
}

}  // namespace client
