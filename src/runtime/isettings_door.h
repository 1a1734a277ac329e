#pragma once

namespace client {

/// In the order in which the settings have them.
enum class SettingsPage { Main = 0, Game = 1, Account = 2 };

/// The way that leads to the settings, from wherever the player is.
class ISettingsDoor {
 public:
  virtual ~ISettingsDoor() = default;

  /// Settings that are open already turn to the page.
  virtual void OpenSettings(SettingsPage page = SettingsPage::Main) = 0;
};

}  // namespace client
