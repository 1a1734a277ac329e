#pragma once

#include "client.h"
#include "engine/ui/ui.h"

namespace client {

/// The frame of a dialog, with its title and the button that closes it.
class Dialog : public Component {
 public:
  Dialog() { _close->Clicked.Add(this, &Dialog::Close); }

  void OnStart() override { _animator->Set("Open", true); }

  /// Goes out of view and then ends, with the view that it frames.
  Task<> Close();

 private:
  Child<Animator> _animator{"animator"};
  Child<Button> _close{"close"};
};

}  // namespace client
