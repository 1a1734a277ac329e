#pragma once

#include "client.h"
#include "engine/ui/controls.h"
#include "localized_text.h"

namespace client {

/// Shows the text "on" or "off" next to a toggle.  <SwitchContainerLocalization toggle="sound" text="caption"/>
class SwitchContainerLocalization : public Attachment {
 public:
  SwitchContainerLocalization() {
    auto& toggle = *(*_toggle)->Find<Toggle>();
    toggle.Changed.Add(this, &SwitchContainerLocalization::Show);
    Show(toggle.IsOn());
  }

 private:
  void Show(bool isOn) {
    (*_text)->Find<LocalizedText>()->SetText(isOn ? "ui.lobby.toggle.setting_on" : "ui.lobby.toggle.setting_off");
  }

  Setting<Node*> _toggle{"toggle"};
  Setting<Node*> _text{"text"};
};

}  // namespace client
