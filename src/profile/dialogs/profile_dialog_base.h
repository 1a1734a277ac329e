#pragma once

#include "profile_view.h"
#include "ui/framework/dialog_base.h"

namespace client {

class ServerMethods;

/// Tells all about a player.
class ProfileDialogBase : public DialogBase {
 public:
  /// It comes in the place of another one, without a motion.
  void ShowAtOnce() { _frame->ShowAtOnce(); }

 protected:
  ProfileDialogBase();

  /// In place of whoever is shown or on the way. A dialog that could show nobody closes.
  Task<> LoadProfile(std::int64_t playerId);

  /// Is called when the profile is shown, for what a dialog adds to it.
  virtual void OnProfileLoaded(const data::PlayerProfileSchema& profile) = 0;

  /// Who is shown.
  const data::PlayerPublic& PlayerPublic() const { return _playerPublic; }

  Child<ProfileView> _profile{"profile"};

 private:
  Inject<ConfigsKeeper> _configs;
  Inject<ServerMethods> _serverMethods;
  data::PlayerPublic _playerPublic;
  CancellationSource _loading;
};

}  // namespace client
