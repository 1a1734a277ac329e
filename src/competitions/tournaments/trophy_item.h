#pragma once

#include "engine/scene/animator.h"
#include "engine/ui/controls.h"
#include "players/badge/trophy_container.h"
#include "ui/widgets/click_sound.h"

namespace client {

class PlayerProfileService;
class TournamentsService;

/// A trophy that the player has won or can still win.
struct TrophyModel {
  data::Trophy Trophy;
  bool IsUnlocked = false;
};

/// Shows a trophy. When it is selected, the player can equip or unequip it. An equipped trophy is shown next to their
/// name.
class TrophyItem : public Component {
 public:
  TrophyItem();

  void Show(const TrophyModel& model);

 private:
  bool IsEquipped() const;
  void UpdateEquipped();
  void OnSelected(bool isSelected);
  void DeselectOthers();
  Task<> ToggleEquipped();

  Inject<PlayerProfileService> _profile;
  Inject<PresetsService> _presets;
  Inject<TournamentsService> _tournaments;
  Child<Animator> _animator{"animator"};
  Child<Toggle> _selectToggle{"select"};
  ClickSound* const _sound = _selectToggle->GetNode().Find<ClickSound>();
  Child<TrophyContainer> _trophy{"trophy"};
  Child<Button> _equipButton{"equip"};
  LocalizedText* const _equipText = _equipButton->GetNode().FindInTree<LocalizedText>();
  TrophyModel _model;
};

}  // namespace client
