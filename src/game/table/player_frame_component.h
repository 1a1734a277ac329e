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

/// The face of a player at the table, with all that one sees of him there.
class PlayerFrameComponent : public Component {
 public:
  /// Somebody is shown, or shown anew. None if the seat is free. For what a game adds to the face.
  Event<const data::RoomUpdatePlayerData*> PlayerShown;

  const std::optional<std::int64_t>& PlayerId() const { return _playerId; }
  PlayerBubblesController& Bubbles() const { return *_bubbles; }
  Event<>& RevenueLanded() const { return _revenue->Landed; }

  // What the player says to the others.
  void ShowSmile(std::string smileId);
  void ShowPhrase(const std::string& key);
  bool IsSmileActive() const;
  bool IsPhraseBubbleActive() const { return _bubbles->IsAnyBubbleActive(BubbleType::Phrase); }

  /// None for nobody.
  void SetPlayer(const data::RoomUpdatePlayerData* player);

  // What has changed for the player that is shown.
  void UpdateLeague(const std::string& leagueId) { _playerInfo->UpdateLeague(leagueId); }
  void UpdateTrophy(const std::optional<data::Trophy>& trophy) { _playerInfo->UpdateTrophy(trophy); }

 private:
  void Show(const data::RoomUpdatePlayerData& player);
  void ShowStakes(data::LobbyRoomPlayerState state, int betToRaise);
  void ShowSurrender(const data::RoomUpdateData& update);

  Inject<RoomDataModel> _room;
  Inject<PresentedRoomDataModel> _presentedRoom;
  Child<PlayerInfoComponentWithProfileButton> _playerInfo{"playerInfo"};
  Child<TimerComponent> _timer{"timer"};
  Child<Animator> _readiness{"readiness"};
  Child<Node> _serverConnection{"serverConnection"};
  Child<PlayerFrameRevenueComponent> _revenue{"revenue"};
  Child<PlayerBubblesController> _bubbles{"bubbles"};
  Child<Node> _smilePlace{"smilePlace"};
  std::optional<std::int64_t> _playerId;
};

}  // namespace client
