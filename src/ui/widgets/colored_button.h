#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

enum class ColoredButtonColor { Red = 0, Green = 1, Blue = 2, Grey = 3 };

/// A button whose text and colour can be changed.
class ColoredButton : public Component {
 public:
  void SetValue(const std::string& textKey, ColoredButtonColor colour, const std::string& fallbackText = "");

  Button& GetButton() const { return *_button; }

 private:
  Child<Button> _button{"button"};
};

}  // namespace client
