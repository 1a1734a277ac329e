#pragma once

#include "runtime/isettings_door.h"
#include "ui/framework/dialog_base.h"
#include "ui/widgets/tabs_controller.h"

namespace client {

/// All that players can set, and what becomes of their account.
class SettingsDialog : public DialogBase {
 public:
  void OnCreate() override;
  void OnRemove() override;
  void OnDestroy() override;

  void OpenPage(SettingsPage page) { _tabs->SelectTab(static_cast<std::size_t>(page)); }

 private:
  Child<TabsController> _tabs{"tabs"};
  Child<Node> _game{"game"};  // the page of the game that is played
};

class SettingsDoor : public Service, public ISettingsDoor {
 public:
  void OpenSettings(SettingsPage page) override;

 private:
  Inject<IUIController> _uiController;
};

}  // namespace client
