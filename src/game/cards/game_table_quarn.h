#pragma once

#include "game/table/game_table.h"
#include "game_cards_controller.h"

namespace client {

class GameTable_Quarn : public GameTableOf<data::QuarnGame> {
 public:
  void OnCreate() override;
  bool AreCardsComing() const override { return _cards->TableZone().CheckIfAnyCardIsTweeningOntoTable(); }

 protected:
  void UpdateSpecificTableColor(const std::string& presetId) override { _cards->SetCardStyle(presetId); }

 private:
  Child<GameCardsController> _cards{"cards"};
};

}  // namespace client
