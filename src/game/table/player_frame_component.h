#pragma once

#include "data/room_update.h"
#include "engine/scene/animator.h"
#include "player_bubble_component.h"
#include "player_bubbles_controller.h"
#include "player_frame_revenue_component.h"
#include "players/badge/player_info_component_with_profile_button.h"
#include "timer_component.h"

namespace data {
struct Trophy;
}  // namespace data

namespace client {

class PresentedRoomDataModel;
class RoomDataModel;

/// A player's avatar at the table, with their timer, bubbles and reactions.
class PlayerFrameComponent : public Component {
 public:
  /// Raised after each call to SetPlayer, with null if the seat is free. Each game uses it to add its own details to
  /// the frame.
  Event<const data::RoomUpdatePlayerData*> PlayerUpdated;

  const std::optional<std::int64_t>& PlayerId() const { return _playerId; }
  PlayerBubblesController& Bubbles() const { return *_bubbles; }
  Event<>& RevenueShown() const { return _revenue->RevenueShown; }

  // Reactions.
  void ShowSmile(std::string smileId);
  void ShowPhrase(const std::string& key);
  bool IsSmileActive() const;
  bool IsPhraseBubbleActive() const { return _bubbles->IsAnyBubbleActive(BubbleType::Phrase); }

  /// Shows `player`, or a free seat if it is null.
  void SetPlayer(const data::RoomUpdatePlayerData* player);

  // Must be called when the league or trophy of the player in this frame has changed.
  void UpdateLeague(const std::string& leagueId) { _playerInfo->UpdateLeague(leagueId); }
  void UpdateTrophy(const std::optional<data::Trophy>& trophy) { _playerInfo->UpdateTrophy(trophy); }

 private:
  void Show(const data::RoomUpdatePlayerData& player);
  void UpdateRaiseBetBubble(data::LobbyRoomPlayerState state, int betToRaise);
  void UpdateSurrenderBubble(const data::RoomUpdateData& update);

  Inject<RoomDataModel> _room;
  Inject<PresentedRoomDataModel> _presentedRoom;
  Child<PlayerInfoComponentWithProfileButton> _playerInfo{"playerInfo"};
  Child<TimerComponent> _timer{"timer"};
  Child<Animator> _readyMark{"readiness"};
  Child<Node> _connectionLostIcon{"serverConnection"};
  Child<PlayerFrameRevenueComponent> _revenue{"revenue"};
  Child<PlayerBubblesController> _bubbles{"bubbles"};
  Child<Node> _smileContainer{"smilePlace"};
  std::optional<std::int64_t> _playerId;
};

}  // namespace client
