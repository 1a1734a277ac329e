/*
 * Presents one seat at the table. SetPlayer is the entry point for updates: it clears the previous
 * occupant's reactions, fills or empties the frame, and then raises PlayerUpdated. Show combines
 * the player's own record with the presented room update, which may be null, to choose the timer,
 * the icons and the bubbles. Reactions arrive separately through ShowSmile and ShowPhrase.
 */
#include "player_frame_component.h"

#include "room/room_data_model.h"
#include "smile_animation_player.h"
#include "util/text_helper.h"

namespace client {

void PlayerFrameComponent::SetPlayer(const data::RoomUpdatePlayerData* player) {
  std::optional<std::int64_t> playerId = player ? std::optional(player->Id) : std::nullopt;
  // Updates for the same player must keep running bubbles and emojis, so these are removed only
  // when the occupant changes, including to or from a free seat.
  if (playerId != _playerId) {
    _playerId = playerId;
    _bubbles->HideAllBubbles();
    _smileContainer->DestroyChildren();
  }
  if (player) {
    Show(*player);
  } else {
    _playerInfo->ClearPlayer();
    _timer->SetState({}, /*isSelfPlayerTimer=*/false);
    _readyMark->Set("IsShow", false);
    _connectionLostIcon->SetActive(false);
  }
  // Comes last, so that listeners find the frame already up to date.
  PlayerUpdated.Raise(player);
}

bool PlayerFrameComponent::IsSmileActive() const {
  // An emoji that is still loading doesn't count as active.
  return std::ranges::any_of(_smileContainer->Children(),
                             [](const Node* smile) { return smile->Find<SmileAnimationPlayer>()->IsLoaded(); });
}

/// Shows an animated emoji over the avatar, unless one is already playing. Keeps the first and the latest of those that
/// are loading, so that one appears even on a slow connection, and plays whichever loads first.
void PlayerFrameComponent::ShowSmile(std::string smileId) {
  if (IsSmileActive()) {
    return;
  }
  // If A and B are loading when C arrives, B is destroyed, and A and C remain.
  if (_smileContainer->Children().size() > 1) {
    _smileContainer->Children().back()->Destroy();
  }
  Start(Make<SmileAnimationPlayer>(*_smileContainer).PlayAnimation(std::move(smileId)));
}

void PlayerFrameComponent::ShowPhrase(const std::string& key) {
  _bubbles->ShowBubble({BubbleType::Phrase, key, ReactionShowTime});
}

void PlayerFrameComponent::Show(const data::RoomUpdatePlayerData& player) {
  _playerInfo->TryUpdatePlayer(player);
  _playerInfo->SetProfileInteraction(!player.IsAnonymized());
  _readyMark->Set("IsShow", player.IsReady());
  bool isSelf = player.Id == _room->SelfPlayerId();
  _timer->SetState(player.Timer, isSelf, /*isWaitingForOthers=*/player.IsReady());
  _bubbles->SetBubbleSlot(isSelf);
  const data::RoomUpdateData* update = _presentedRoom->GeneralRoomUpdateData();
  // A lost connection is marked only between the wait for players and the end of the game. Without
  // a room update, the icon stays hidden.
  bool isConnectionNeeded = update && !update->IsWaitingForPlayers() && !update->GameOver;
  _connectionLostIcon->SetActive(isConnectionNeeded && !player.IsConnected);
  data::SeatStatus status = player.Status();
  _revenue->SetRevenue(status.Revenue, status.Place);
  UpdateRaiseBetBubble(status.State, update ? update->BetToRaise.value_or(0) : 0);
  if (update) {
    UpdateSurrenderBubble(*update);
  }
}

// Runs on every update. Repeating a state is harmless, because the bubbles controller ignores a
// bubble identical to the active one. `betToRaise` matters only to the player who proposes the
// raise.
void PlayerFrameComponent::UpdateRaiseBetBubble(data::LobbyRoomPlayerState state, int betToRaise) {
  using enum data::LobbyRoomPlayerState;
  if (state == RaiseBetDecline) {
    _bubbles->ShowBubble({BubbleType::Stakes, "ui.game_table.bubble.bet_raise_deny"});
  } else if (state == RaiseBetAccept) {
    _bubbles->ShowBubble({BubbleType::Stakes, "ui.game_table.bubble.bet_raise_accept"});
  } else if (state == RaiseBetInitiate) {
    constexpr std::size_t MaxLength = 9;  // as in RaiseBetDialog
    std::string bet = "<br>" + ToShortCurrencyString(betToRaise, MaxLength);
    _bubbles->ShowBubble({.BubbleType = BubbleType::Stakes,
                          .LocalizationKey = "ui.game_table.bubble.raise_bet_proposal",
                          .Parameter = bet});
  } else {  // the game has begun, or somebody has left
    // The bubble stays for one more second, so that the answer can still be read. Later calls find
    // no current bubble and don't extend that time.
    _bubbles->HideBubble(BubbleType::Stakes, BubbleHideDelaySeconds);
  }
}

void PlayerFrameComponent::UpdateSurrenderBubble(const data::RoomUpdateData& update) {
  // Missing results are treated as an empty list, so nobody has surrendered and a bubble left from
  // before is hidden.
  auto results = update.PlayerGameResults().value_or(std::vector<data::BasePlayerGameResult>());
  bool hasSurrendered = std::ranges::any_of(results, [this](const data::BasePlayerGameResult& result) {
    return result.Id == _playerId && result.Type == data::PlayerGameResultType::Surrender;
  });
  if (hasSurrendered) {
    _bubbles->ShowBubble({BubbleType::EarlyEndGame, "ui.game_table.bubble.user_gave_up"});
  } else {
    _bubbles->HideBubble(BubbleType::EarlyEndGame);
  }
}

}  // namespace client
