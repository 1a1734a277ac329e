#pragma once

#include "engine/scene/animator.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// Tells in large letters that a round begins.
class DominoTextEventAnnouncer : public Component {
 public:
  void ShowRoundNumber(int roundNumber);
  void Cancel();

 private:
  Child<Animator> _animator{"animator"};
  Child<LocalizedText> _text{"text"};
  Motion _showing;
};

}  // namespace client
