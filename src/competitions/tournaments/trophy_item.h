#pragma once

#include "engine/scene/animator.h"
#include "engine/ui/controls.h"
#include "players/badge/trophy_container.h"
#include "ui/widgets/click_sound.h"

namespace client {

class PlayerProfileService;
class TournamentsService;

/// A trophy that the player has won, or could.
struct TrophyModel {
  data::Trophy Trophy;
  bool IsUnlocked = false;
};

/// Shows a trophy. Who touches it can put it beside the name, or take it away from there.
class TrophyItem : public Component {
 public:
  TrophyItem();

  void Show(const TrophyModel& model);

 private:
  bool IsEquipped() const;
  void ShowEquipped();
  void OnSelected(bool isSelected);
  Task<> Equip();

  Inject<PlayerProfileService> _profile;
  Inject<PresetsService> _presets;
  Inject<TournamentsService> _tournaments;
  Child<Animator> _animator{"animator"};
  Child<Toggle> _select{"select"};
  ClickSound* const _sound = _select->GetNode().Find<ClickSound>();
  Child<TrophyContainer> _trophy{"trophy"};
  Child<Button> _equip{"equip"};
  LocalizedText* const _equipText = _equip->GetNode().FindBelow<LocalizedText>();
  TrophyModel _model;
};

}  // namespace client
