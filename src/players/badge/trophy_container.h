#pragma once

#include "client.h"
#include "data/tournaments.h"
#include "engine/scene/animator.h"
#include "trophy_effect.h"
#include "ui/states/states.h"
#include "ui/widgets/localized_text.h"

namespace client {

class PresetsService;

/// A trophy as a card: with its city and tier, and how much more its owner gets of each victory there.
class TrophyContainer : public Component {
 public:
  void SetData(const data::Trophy& trophy);

  /// Whether the player would gain by showing this one.
  void SetBetterBoost(bool isBoostBetter);

  /// A card without a trophy.
  void Clear();

 private:
  void ShowTrophy(const data::TrophyPreset& preset);
  void ShowBoost(double boost);

  Inject<PresetsService> _presetsService;
  Inject<draw::Fonts> _pictures;
  Child<Node> _placeholder{"placeholder"};
  Child<Picture> _trophyImage{"trophy"};
  Child<Box> _glow{"glow"};
  Child<TrophyEffect> _trophyEffect{"effect"};
  Child<Animator> _shiny{"shine"};
  OptionalChild<Node> _boostContainer{"boost"};
  OptionalChild<Text> _boostText{"boostText"};
  OptionalChild<States> _boostGrouping{"boostLook"};
  OptionalChild<LocalizedText> _trophyName{"name"};
  Motion _shine;
};

}  // namespace client
