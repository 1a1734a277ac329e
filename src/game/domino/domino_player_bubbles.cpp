/*
 * Shows a bubble and plays a sound when the frame's player passes, and holds back the action queue
 * meanwhile. If the queue skips that delay, CancelShowingPass ends both early.
 */
#include "domino_player_bubbles.h"

#include "room/delayable_action_queue.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

void DominoPlayerBubbles::OnCreate() {
  _frame = GetNode().Find<PlayerFrameComponent>();
  _processor->DominoRoomStateActionsHandlers.Add(this);
}

void DominoPlayerBubbles::OnPlayerPassed(std::int64_t playerId) {
  constexpr float SelfDelaySeconds = 1;  // shorter, because the player knows that they passed
  // The processor reports passes by any player, so the other seats' instances must ignore this
  // one.
  if (_frame->PlayerId() != playerId) {
    return;
  }
  _frame->Bubbles().ShowBubble({BubbleType::Gameplay, "ui.game_table.bubble.player_action_pass", PassShowTime});
  _sounds->Play(SoundType::DominoPlayerPass);
  float delay = playerId == _room->SelfPlayerId() ? SelfDelaySeconds : PassShowTime;
  _queue->AccumulateDelay(delay, this, /*skip=*/&DominoPlayerBubbles::CancelShowingPass);
}

void DominoPlayerBubbles::CancelShowingPass() {
  // Stop names no particular sound, so it is called only while a gameplay bubble is still showing.
  if (_frame->Bubbles().IsAnyBubbleActive(BubbleType::Gameplay)) {
    _frame->Bubbles().HideBubble(BubbleType::Gameplay);
    _sounds->Stop();
  }
}

}  // namespace client
