#include "quarn_player_bubbles.h"

#include "data/quarn_rules.h"

namespace client {

void QuarnPlayerBubbles::OnCreate() {
  GetNode().Find<PlayerFrameComponent>()->PlayerShown.Add(this, &QuarnPlayerBubbles::Show);
}

void QuarnPlayerBubbles::Show(const data::RoomUpdatePlayerData* player) {
  using enum data::QuarnRoomPlayerGameplayState;
  PlayerBubblesController& bubbles = GetNode().Find<PlayerFrameComponent>()->Bubbles();
  auto* seat = static_cast<const data::QuarnPlayer*>(player);
  auto state = seat && seat->GameData ? std::optional(seat->GameData->State) : std::nullopt;
  const RoomUpdate<data::QuarnGame>& update = _presentedRoom->RoomUpdateData();
  bool wasOut = std::exchange(_isOut, seat && update && IsOut(*update, *seat));
  if (_isOut && !wasOut) {
    bubbles.ShowBubble({BubbleType::Gameplay, "ui.game_table.bubble.out", OutShowTime});
  } else if (state == Taker) {
    bubbles.ShowBubble({BubbleType::Gameplay, "ui.game_table.bubble.player_action_take"});
  } else if (state == Passer) {
    bubbles.ShowBubble({BubbleType::Gameplay, update && HasTaker(*update) ? "ui.game_table.bubble.player_action_pass"
                                                                          : "ui.game_table.bubble.player_action_done"});
  } else if (!_isOut) {  // nor is anybody when the game is over
    bubbles.HideBubble(BubbleType::Gameplay, LastMoveShowTime);
  }
}

}  // namespace client
