#pragma once

#include "profile_view.h"
#include "ui/framework/dialog_base.h"
#include "util/cancellation_scope.h"

namespace client {

class ServerMethods;

/// Base class of the dialogs that show a player's profile.
class ProfileDialogBase : public DialogBase {
 public:
  /// Skips the opening animation. Used when the dialog replaces another profile.
  void ShowWithoutAnimation() { _frame->ShowWithoutAnimation(); }

 protected:
  ProfileDialogBase();

  /// Loads and shows a player's profile, and cancels any earlier load. If loading fails, closes the dialog, or retries
  /// if the dialog already shows this player.
  Task<> LoadProfile(std::int64_t playerId);

  /// Called when the profile has loaded, so that subclasses can add their own content.
  virtual void OnProfileLoaded(const data::PlayerProfileSchema& profile) = 0;

  /// The player whose profile is shown.
  const data::PlayerPublic& PlayerPublic() const { return _playerPublic; }

  Child<ProfileView> _profile{"profile"};

 private:
  void ShowProfile(std::int64_t playerId, const data::PlayerProfileSchema& profile);

  Inject<ConfigsKeeper> _configs;
  Inject<ServerMethods> _serverMethods;
  data::PlayerPublic _playerPublic;
  CancellationScope _loadCancellation;
};

}  // namespace client
