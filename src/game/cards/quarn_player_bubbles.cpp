/*
 * Turns each update of a player's frame into a bubble, or hides the current one. Show combines the
 * player's own state with the presented room update, and keeps _isOut between calls to notice the
 * moment a player goes out.
 */
#include "quarn_player_bubbles.h"

#include "data/quarn_rules.h"

namespace client {

void QuarnPlayerBubbles::OnCreate() {
  GetNode().Find<PlayerFrameComponent>()->PlayerUpdated.Add(this, &QuarnPlayerBubbles::Show);
}

void QuarnPlayerBubbles::Show(const data::RoomUpdatePlayerData* player) {
  using enum data::QuarnRoomPlayerGameplayState;
  PlayerBubblesController& bubbles = GetNode().Find<PlayerFrameComponent>()->Bubbles();
  auto* quarnPlayer = static_cast<const data::QuarnPlayer*>(player);
  auto state = quarnPlayer && quarnPlayer->GameData ? std::optional(quarnPlayer->GameData->State) : std::nullopt;
  const RoomUpdate<data::QuarnGame>& update = _presentedRoom->RoomUpdateData();
  bool wasOut = _isOut;
  _isOut = quarnPlayer && update && IsOut(*update, *quarnPlayer);
  // Comes first, so on the update in which a player goes out, this bubble wins over take and pass.
  if (_isOut && !wasOut) {
    bubbles.ShowBubble({BubbleType::Gameplay, "ui.game_table.bubble.out", OutShowTime});
  } else if (state == Taker) {
    bubbles.ShowBubble({BubbleType::Gameplay, "ui.game_table.bubble.player_action_take"});
  } else if (state == Passer) {
    // An attacker's pass reads as "pass" while someone is taking, and otherwise as "done".
    bool isDefenderTaking = update && HasTaker(*update);
    bubbles.ShowBubble({BubbleType::Gameplay, isDefenderTaking ? "ui.game_table.bubble.player_action_pass"
                                                               : "ui.game_table.bubble.player_action_done"});
  } else if (!_isOut) {  // "No cards left!" stays until it expires or the game ends
    bubbles.HideBubble(BubbleType::Gameplay, /*delaySeconds=*/BubbleHideDelaySeconds);
  }
}

}  // namespace client
