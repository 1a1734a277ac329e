#pragma once

#include "client.h"
#include "data/tournaments.h"
#include "engine/scene/animator.h"
#include "trophy_effect.h"
#include "ui/states/states.h"
#include "ui/widgets/localized_text.h"

namespace client {

class PresetsService;

/// A card that shows a trophy, its city and tier, and how much it boosts the city points that the player earns.
class TrophyContainer : public Component {
 public:
  void SetData(const data::Trophy& trophy);

  /// Highlights the boost if it is higher than that of the player's current trophy.
  void SetBetterBoost(bool isBoostBetter);

  /// Shows the placeholder instead of a trophy.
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
  Child<Animator> _shineAnimator{"shine"};
  OptionalChild<Node> _boostContainer{"boost"};
  OptionalChild<Text> _boostText{"boostText"};
  OptionalChild<States> _boostLook{"boostLook"};
  OptionalChild<LocalizedText> _trophyName{"name"};
  Motion _shineMotion;
};

}  // namespace client
