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

/// The first screen that the player sees. Shows the startup progress and, if necessary, the sign-in buttons.
class PreloaderScreen : public ScreenBase {
 public:
  enum class ProgressState { None = 0, Auth = 1, FetchUser = 2, PlatformInit = 3, FetchServerData = 4, Done = 5 };

  PreloaderScreen();

  Event<> GuestClicked;
  Event<AuthProvider*> ProviderClicked;

  void SetProgressState(ProgressState state);

  /// Creates a sign-in button for each provider. SetAuthorizationState shows and enables them.
  void SetProviders(const std::vector<AuthProvider*>& providers);

  /// Returns the button of a sign-in provider, such as "google_play". Returns null if there is none.
  PreloaderScreenAuthButton* FindButton(std::string_view provider) const;

  /// Shows and enables the sign-in buttons, or hides and disables them.
  void SetAuthorizationState(bool isOpen);

  /// Enables or disables the sign-in buttons.
  void SetAuthButtonsActive(bool isActive);

  void SetPlayerId(std::int64_t playerId) { _playerId->ShowPlayerId(playerId); }

 private:
  void SetProgress(float percent);

  Inject<AppRuntimeConfig> _config;
  Inject<ConfigsKeeper> _configsKeeper;
  Child<States> _gamePicture{"game"};
  Child<Button> _guestButton{"guest"};
  Child<Node> _providers{"providers"};
  Child<Box> _bar{"bar"};
  Child<LocalizedText> _caption{"caption"};
  Child<TextContainerWithCopy> _playerId{"playerId"};
  std::vector<PreloaderScreenAuthButton*> _authButtons;
  Motion _progressMotion;
  float _percent = 0;
};

}  // namespace client
