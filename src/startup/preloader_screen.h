#pragma once

#include "data/configs.h"
#include "ui/framework/screen_base.h"
#include "ui/states/states.h"
#include "ui/widgets/localized_text.h"
#include "ui/widgets/text_container_with_copy.h"

namespace client {

class AppRuntimeConfig;
class AuthProvider;
class ConfigsKeeper;
class PreloaderScreenAuthButton;

/// The first thing that the player sees: how far the start is and, if that is open, how to sign in. What happens
/// meanwhile is up to StartupRoad.
class PreloaderScreen : public ScreenBase {
 public:
  enum class ProgressState { None = 0, Auth = 1, FetchUser = 2, PlatformInit = 3, FetchServerData = 4, Done = 5 };

  PreloaderScreen();

  Event<> GuestClicked;
  Event<AuthProvider*> ProviderClicked;

  void SetProgressState(ProgressState state);

  /// Shows a button for each.
  void SetProviders(const std::vector<AuthProvider*>& providers);

  /// The one for a provider, by what the server calls that. None for another way to sign in.
  PreloaderScreenAuthButton* FindButton(std::string_view provider) const;

  /// Lets the player choose how to sign in.
  void SetAuthorizationState(bool isOpen);

  /// Whether the buttons can be pressed.
  void SetAuthButtonsActive(bool isActive);

  void SetPlayerId(std::int64_t playerId) { _playerId->ShowPlayerId(playerId); }

 private:
  void SetProgress(float percent);

  Inject<AppRuntimeConfig> _config;
  Inject<ConfigsKeeper> _configsKeeper;
  Child<States> _game{"game"};
  Child<Button> _guest{"guest"};
  Child<Node> _providers{"providers"};
  Child<Box> _bar{"bar"};
  Child<LocalizedText> _caption{"caption"};
  Child<TextContainerWithCopy> _playerId{"playerId"};
  std::vector<PreloaderScreenAuthButton*> _authButtons;
  Motion _progress;
  float _percent = 0;
};

}  // namespace client
