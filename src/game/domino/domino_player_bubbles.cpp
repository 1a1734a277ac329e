#include "domino_player_bubbles.h"

#include "room/delayable_action_queue.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

void DominoPlayerBubbles::OnCreate() {
  _frame = GetNode().Find<PlayerFrameComponent>();
  _frame->PlayerShown.Add(this, &DominoPlayerBubbles::Show);
  _processor->DominoRoomStateActionsHandlers.Add(this);
}

void DominoPlayerBubbles::Show(const data::RoomUpdatePlayerData* player) {
  if (!player || !player->IsGameFinished()) {
    _frame->Bubbles().HideBubble(BubbleType::Gameplay, LastMoveShowTime);
  }
}

void DominoPlayerBubbles::OnPlayerPassed(std::int64_t playerId) {
  constexpr float Seconds = 1.5f;
  constexpr float SecondsForSelf = 1;  // who passes knows it already
  if (_frame->PlayerId() == playerId) {
    _frame->Bubbles().ShowBubble({BubbleType::Gameplay, "ui.game_table.bubble.player_action_pass", Seconds});
    _sounds->Play(SoundType::DominoPlayerPass);
    _queue->AccumulateDelay(playerId == _room->SelfPlayerId() ? SecondsForSelf : Seconds, this,
                            &DominoPlayerBubbles::CancelShowingPass);
  }
}

void DominoPlayerBubbles::CancelShowingPass() {
  if (_frame->Bubbles().IsAnyBubbleActive(BubbleType::Gameplay)) {
    _frame->Bubbles().HideBubble(BubbleType::Gameplay);
    _sounds->Stop();
  }
}

}  // namespace client
