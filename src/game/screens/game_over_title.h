#pragma once

#include "engine/scene/animator.h"
#include "ui/widgets/localized_text.h"

namespace client {

enum class GameOverState { Victory = 1, Defeat = 2, Draw = 3, Results = 4 };

/// The large headline with the player's result.
class GameOverTitle : public Component {
 public:
  void Show(GameOverState state);
  void OnStart() override { _animator->Set("IsShow", true); }

  /// Adds the stage number to the victory title, except for the last stage.
  void SetVictoryTitle(int stage, int stageCount);

 private:
  Child<Animator> _animator{"animator"};
  Child<Node> _victory{"victory"};
  Child<Node> _defeat{"defeat"};
  Child<Node> _draw{"draw"};
  Child<Node> _results{"results"};
};

}  // namespace client
