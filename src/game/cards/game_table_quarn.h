#pragma once

#include "game/table/game_table.h"
#include "game/table/table_player_seats_controller.h"
#include "game_cards_controller.h"

namespace client {

/// A player and the number of his cards.
class QuarnTablePlayerSeat : public TablePlayerSeat {
 public:
  /// Where his cards are.
  void SetCardsZone(PlayerCardsZone& zone);
  void SetState(const data::RoomUpdatePlayerData* player) override;

 private:
  Child<CardsCounter> _counter{"counter"};
  Ref<PlayerCardsZone> _zone;
};

class GameTable_Quarn : public GameTable {
 public:
  std::optional<Point> GetPlayerPosition(std::int64_t playerId) const override {
    return _seats->GetPlayerScreenPosition(playerId);
  }

  void OnCreate() override;

 protected:
  void UpdateSpecificTableColor(const std::string& presetId) override { _cards->SetCardStyle(presetId); }

 private:
  void OnPresentedRoomDataUpdated();

  Inject<PresentedRoomDataModelOf<data::QuarnGame>> _presentedRoom;
  Inject<RoomDataModelOf<data::QuarnGame>> _room;
  Child<GameCardsController> _cards{"cards"};
  Child<TablePlayerSeatsController> _seats{"seats"};
};

}  // namespace client
