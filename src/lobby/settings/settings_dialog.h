#pragma once

#include "runtime/isettings_navigator.h"
#include "ui/framework/dialog_base.h"
#include "ui/widgets/tabs_controller.h"

namespace client {

/// The dialog with the settings for the client, the game and the account.
class SettingsDialog : public DialogBase {
 public:
  void OnCreate() override;
  void OnRemove() override;
  void OnDestroy() override;

  void OpenPage(SettingsPage page) { _tabs->SelectTab(static_cast<std::size_t>(page)); }

 private:
  Child<TabsController> _tabs{"tabs"};
  Child<Node> _gamePage{"game"};  // contains the settings page for the current game
};

class SettingsNavigator : public Service, public ISettingsNavigator {
 public:
  void OpenSettings(SettingsPage page) override;

 private:
  Inject<IUIController> _uiController;
};

}  // namespace client
