#pragma once

#include "engine/scene/animator.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// Tells in large letters how a round begins and ends.
class DominoTextEventAnnouncer : public Component {
 public:
  void ShowRoundNumber(int roundNumber);
  void Show(const std::string& key);
  bool IsShowing() const { return _showing.IsPlaying(); }
  void Cancel();

 private:
  Child<Animator> _animator{"animator"};
  Child<LocalizedText> _text{"text"};
  Motion _showing;
};

}  // namespace client
