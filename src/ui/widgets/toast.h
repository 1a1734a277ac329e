#pragma once

#include "client.h"
#include "engine/ui/ui.h"

namespace client {

/// Says for a moment why something did not work.
class Toast : public Component {
 public:
  void Show(std::string_view text) { _text->SetText(text); }

  void OnStart() override { Start(Pass()); }

 private:
  Task<> Pass();

  Child<Animator> _animator{"animator"};
  Child<Text> _text{"text"};
  Setting<float> _seconds{"seconds"};
};

}  // namespace client
