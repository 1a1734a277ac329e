/*
 * Connects the generic table to the cards controller it owns: pairs opponents' hands with seats on
 * creation, then forwards style changes and asks it about moving cards.
 */
#pragma once

#include "game/table/game_table.h"
#include "game_cards_controller.h"

namespace client {

class GameTable_Quarn : public GameTableOf<data::QuarnGame> {
 public:
  void OnCreate() override;
  bool AreCardsInFlight() const override { return _cardsController->TableZone().CheckIfAnyCardIsTweeningOntoTable(); }

 protected:
  void UpdateSpecificTableColor(const std::string& presetId) override { _cardsController->SetCardStyle(presetId); }

 private:
  Child<GameCardsController> _cardsController{"cards"};
};

}  // namespace client
