#pragma once

#include "engine/scene/animator.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// The large headline that announces the start and the end of a round.
class DominoTextEventAnnouncer : public Component {
 public:
  void ShowRoundNumber(int roundNumber);
  void Show(const std::string& key);
  bool IsShowing() const { return _showMotion.IsPlaying(); }
  void Cancel();

 private:
  Child<Animator> _animator{"animator"};
  Child<LocalizedText> _text{"text"};
  Motion _showMotion;
};

}  // namespace client
