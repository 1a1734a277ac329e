#pragma once

#include "client.h"
#include "engine/scene/animator.h"
#include "localized_text.h"

namespace client {

/// A speech bubble that explains the element next to it.
class FloatingHint : public Component {
 public:
  void SetValue(std::string_view textKey, LocalizedText::Values values = {}) { _text->SetText(textKey, values); }

  bool IsShown() const { return _animator->IsOn("IsShow"); }
  void Show() { _animator->Set("IsShow", true); }
  void Hide() { _animator->Set("IsShow", false); }
  void Toggle() { _animator->Set("IsShow", !IsShown()); }

 private:
  Child<Animator> _animator{"animator"};
  Child<LocalizedText> _text{"text"};
};

}  // namespace client
