#pragma once

#include "engine/ui/controls.h"
#include "ui/widgets/localized_text.h"

namespace client {

class GooglePlayGames;
class ShopCatalogue;

/// Shown instead of the shop while the shop is unavailable. If the player has to sign in to the store first, lets them
/// do so.
class ShopErrorComponent : public Component {
 public:
  ShopErrorComponent();

  /// `nameKey` is the translation key of the text that replaces {0} in the caption.
  void SetCaption(std::string_view key, const std::string& nameKey) {
    _caption->SetTextWithLocalizedValues(key, {nameKey});
  }

  void OnEnable() override;

 private:
  Inject<ShopCatalogue> _shop;
  Inject<GooglePlayGames> _googlePlayGames;
  Child<LocalizedText> _caption{"caption"};
  Child<Button> _button{"button"};
};

}  // namespace client
