#pragma once

#include "domino_text_event_announcer.h"
#include "domino_user_action_prompt.h"
#include "game/table/game_table.h"
#include "tile_controller.h"

namespace client {

/// A player and the number of his tiles.
class DominoTablePlayerSeat : public TablePlayerSeat {
 public:
  /// Where his tiles are.
  void SetTilesZone(PlayerTilesZone& zone);
  void SetState(const data::RoomUpdatePlayerData* player) override;

 private:
  void ShowCount(std::optional<int> count);

  Child<Node> _count{"count"};
  Child<Text> _countText{"countText"};
  Ref<PlayerTilesZone> _zone;
};

class GameTable_Domino : public GameTableOf<data::DominoGame> {
 public:
  void OnCreate() override;

 protected:
  void OnPresentedRoomDataUpdated() override;

 private:
  Child<TileController> _tiles{"tiles"};
  Child<DominoUserActionPrompt> _prompt{"prompt"};
  Child<DominoTextEventAnnouncer> _announcer{"announcer"};
  Child<Node> _endCounter{"endCounter"};
  Child<Text> _endCount{"endCount"};
  Child<Node> _boneyard{"boneyard"};
  Child<Text> _boneyardCount{"boneyardCount"};
};

}  // namespace client
