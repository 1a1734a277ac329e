#pragma once

#include "data/presets.h"
#include "engine/scene/animator.h"
#include "engine/ui/controls.h"
#include "engine/ui/list.h"
#include "profile/badge/trophy_container.h"
#include "profile/badge/trophy_group_preview.h"
#include "ui/framework/popup_base.h"
#include "ui/widgets/click_sound.h"
#include "ui/widgets/toggle_groups.h"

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
  void Equip();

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

/// The trophies of the player, one for each city.
class MyTrophiesPopup : public PopupBase {
 public:
  void OnActivate() override;

 private:
  Inject<PresetsService> _presets;
  Inject<TournamentsService> _tournaments;
  Child<List> _trophies{"trophies"};
};

/// All trophies of a city, and those of the others behind their tabs. It begins with the city that it gets.
class TrophiesPopup : public PopupBase {
 public:
  void Initialize(const std::string& cityId);

 private:
  void ShowCity(const data::City& city);
  int TierIn(const std::string& cityId) const;  // 0 for none

  Inject<PresetsService> _presets;
  Inject<TournamentsService> _tournaments;
  Child<ToggleSwitcher> _tabs{"tabs"};
  Child<Box> _background{"background"};
  Child<Box> _glow{"glow"};
  Child<LocalizedText> _title{"title"};
  Child<LocalizedText> _description{"description"};
  Child<Text> _logo{"logo"};
  Child<List> _trophies{"trophies"};
};

}  // namespace client
