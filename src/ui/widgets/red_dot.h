#pragma once

#include "client.h"
#include "engine/scene/template.h"

namespace client {

/// A notification dot that marks something new. Derived classes call UpdateState when the result of GetIsVisible may
/// have changed.
class RedDot : public Component {
 public:
  void OnStart() override { UpdateState(); }

  void UpdateState() { SetVisible(GetIsVisible()); }
  void SetVisible(bool isVisible) { _dot->SetActive(isVisible); }

 protected:
  virtual bool GetIsVisible() const = 0;

 private:
  Child<Node> _dot{"dot"};
};

}  // namespace client
