#pragma once

#include "client.h"
#include "engine/scene/template.h"

namespace client {

/// A dot that marks something new. Derived classes call UpdateState when GetIsVisible may return a different value.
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
