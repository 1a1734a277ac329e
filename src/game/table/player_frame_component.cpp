#include "player_frame_component.h"

#include "room/room_data_model.h"
#include "smile_animation_player.h"
#include "util/text_helper.h"

namespace client {

void PlayerFrameComponent::SetPlayer(const data::RoomUpdatePlayerData* player) {
  std::optional<std::int64_t> playerId = player ? std::optional(player->Id) : std::nullopt;
  if (std::exchange(_playerId, playerId) != playerId) {
    _bubbles->HideAllBubbles();
    _smilePlace->DestroyChildren();
  }
  if (player) {
    Show(*player);
  } else {
    _playerInfo->ClearPlayer();
    _timer->SetState({}, false);
    _readiness->Set("IsShow", false);
    _serverConnection->SetActive(false);
  }
  PlayerShown.Raise(player);
}

bool PlayerFrameComponent::IsSmileActive() const {
  return std::ranges::any_of(_smilePlace->Children(),
                             [](const Node* smile) { return smile->Find<SmileAnimationPlayer>()->IsLoaded(); });
}

/// A smile that is there is not interrupted. Of those on their way, which are the first and the last, the one that
/// comes sooner is seen.
void PlayerFrameComponent::ShowSmile(std::string smileId) {
  if (IsSmileActive()) {
    return;
  }
  if (_smilePlace->Children().size() > 1) {
    _smilePlace->Children().back()->Destroy();
  }
  Start(Make<SmileAnimationPlayer>(*_smilePlace).PlayAnimation(std::move(smileId)));
}

void PlayerFrameComponent::ShowPhrase(const std::string& key) {
  _bubbles->ShowBubble({BubbleType::Phrase, key, ReactionShowTime});
}

/// While players are still awaited, and when a game is over, nobody minds who is connected.
void PlayerFrameComponent::Show(const data::RoomUpdatePlayerData& player) {
  _playerInfo->TryUpdatePlayer(player);
  _playerInfo->SetProfileInteraction(!player.IsAnonymized());
  _readiness->Set("IsShow", player.IsReady());
  bool isSelf = player.Id == _room->SelfPlayerId();
  _timer->SetState(player.Timer, isSelf, player.IsReady());
  _bubbles->SetBubbleSlot(isSelf);
  const data::RoomUpdateData* update = _presentedRoom->GeneralRoomUpdateData();
  _serverConnection->SetActive(update && !update->IsWaitingForPlayers() && !update->GameOver && !player.IsConnected);
  data::SeatStatus status = player.Status();
  _revenue->SetRevenue(status.Revenue, status.Place);
  ShowStakes(status.State, update ? update->BetToRaise.value_or(0) : 0);
  if (update) {
    ShowSurrender(*update);
  }
}

void PlayerFrameComponent::ShowStakes(data::LobbyRoomPlayerState state, int betToRaise) {
  using enum data::LobbyRoomPlayerState;
  if (state == RaiseBetDecline) {
    _bubbles->ShowBubble({BubbleType::Stakes, "ui.game_table.bubble.bet_raise_deny"});
  } else if (state == RaiseBetAccept) {
    _bubbles->ShowBubble({BubbleType::Stakes, "ui.game_table.bubble.bet_raise_accept"});
  } else if (state == RaiseBetInitiate) {
    constexpr std::size_t MaxLength = 9;  // as in the dialog that asks the others
    std::string bet = "<br>" + ToShortCurrencyString(betToRaise, MaxLength);
    _bubbles->ShowBubble({.BubbleType = BubbleType::Stakes,
                          .LocalizationKey = "ui.game_table.bubble.raise_bet_proposal",
                          .Parameter = bet});
  } else {  // the game has begun, or somebody has left
    _bubbles->HideBubble(BubbleType::Stakes, LastMoveShowTime);
  }
}

/// For as long as the result is there.
void PlayerFrameComponent::ShowSurrender(const data::RoomUpdateData& update) {
  auto results = update.PlayerGameResults().value_or(std::vector<data::BasePlayerGameResult>());
  if (std::ranges::any_of(results, [this](const data::BasePlayerGameResult& result) {
        return result.Id == _playerId && result.Type == data::PlayerGameResultType::Surrender;
      })) {
    _bubbles->ShowBubble({BubbleType::EarlyEndGame, "ui.game_table.bubble.user_gave_up"});
  } else {
    _bubbles->HideBubble(BubbleType::EarlyEndGame);
  }
}

}  // namespace client
