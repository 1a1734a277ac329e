#pragma once

#include "data/leagues.h"
#include "engine/scene/animator.h"
#include "engine/ui/controls.h"
#include "engine/ui/pager.h"
#include "ui/framework/popup_base.h"
#include "ui/widgets/localized_text.h"

namespace data {
struct LeaguePreset;
}

namespace client {

class LeaguesService;
class PresetsService;

/// Explains the leagues.
class LeagueHintPopup : public PopupBase {};

/// One of the leagues.
class LeagueScrollChip : public Component {
 public:
  void SetData(const data::LeaguePreset& preset, bool isActive);

  /// How far it is from the middle, where a chip is 1.
  void SetDistance(float distance) { _animator->Set("Time", distance); }

 private:
  Inject<draw::Fonts> _pictures;
  Child<Animator> _animator{"animator"};
  Child<Box> _background{"background"};
  Child<Picture> _icon{"icon"};
  Child<LocalizedText> _name{"name"};
  Child<Node> _arrow{"arrow"};
};

/// All leagues side by side. It begins at that of the player.
class LeaguesSlider : public Component {
 public:
  LeaguesSlider();

  /// None if nothing is known of the leagues.
  Event<const data::LeagueClientConfig*> OnSelectedLeagueChanged;

  void OnEnable() override { UpdateState(); }

 private:
  void UpdateState();
  void OnPanelSelected(std::size_t index);

  Inject<LeaguesService> _leagues;
  Inject<PresetsService> _presets;
  Inject<IUIController> _uiController;
  Child<Pager> _pager{"pager"};
  Child<Box> _gradient{"gradient"};
  Child<Button> _info{"info"};
};

}  // namespace client
