/*
 * Sets the text of a button and switches its States to the state named after the colour.
 */
#include "colored_button.h"

#include "localized_text.h"
#include "ui/states/states.h"

namespace client {

void ColoredButton::SetValue(const std::string& textKey, ColoredButtonColor colour, const std::string& fallbackText) {
  const Node& button = _button->GetNode();
  button.FindInTree<LocalizedText>()->SetTextWithFallback(textKey, fallbackText.empty() ? textKey : fallbackText);
  // The template must put a States on the button node itself, while the text may sit deeper.
  button.Find<States>()->ApplyItems(colour);
}

}  // namespace client
