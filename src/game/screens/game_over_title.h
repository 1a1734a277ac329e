#pragma once

#include "engine/scene/animator.h"
#include "ui/widgets/localized_text.h"

namespace client {

enum class GameOverState { Victory = 1, Defeat = 2, Draw = 3, Results = 4 };

/// Says in large letters how a game has ended for the player.
class GameOverTitle : public Component {
 public:
  void Show(GameOverState state);
  void OnStart() override { _animator->Set("IsShow", true); }

  /// Says which stage of how many is won, unless it is the last one.
  void SetVictoryTitle(int stage, int stagesCount);

 private:
  Child<Animator> _animator{"animator"};
  Child<Node> _victory{"victory"};
  Child<Node> _defeat{"defeat"};
  Child<Node> _draw{"draw"};
  Child<Node> _results{"results"};
};

}  // namespace client
