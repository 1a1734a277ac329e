#pragma once

#include "engine/scene/animator.h"
#include "screen_base.h"
#include "ui/states/states.h"
#include "ui/widgets/localized_text.h"

namespace client {

class AppRuntimeConfig;

enum class WaitingScreenTransitionType { ToGameTable = 0, ToLobby = 1 };

/// Covers everything while the player goes to a table or comes back.
class WaitingScreen : public ScreenBase {
 public:
  void SetTransitionType(WaitingScreenTransitionType type);

  void OnStart() override { _animator->Set("Visible", true); }

  /// It goes slowly, and is in nobody's way meanwhile.
  HandleBackButtonResult HandleBackButton() override;
  void OnDeactivate() override {}
  void OnRemove() override { Start(Leave()); }

 private:
  Task<> Leave();

  Inject<AppRuntimeConfig> _config;
  Child<Animator> _animator{"animator"};
  Child<LocalizedText> _text{"text"};
  Child<States> _gameGrouping{"game"};
  Setting<float> _hideSeconds{"hideSeconds", 0.5f};
  bool _isLeaving = false;
};

}  // namespace client
