#pragma once

namespace client {

/// The settings pages, in display order.
enum class SettingsPage { Main = 0, Game = 1, Account = 2 };

/// Opens the settings from anywhere in the client.
class ISettingsNavigator {
 public:
  virtual ~ISettingsNavigator() = default;

  /// If the settings are already open, switches to `page`.
  virtual void OpenSettings(SettingsPage page = SettingsPage::Main) = 0;
};

}  // namespace client
