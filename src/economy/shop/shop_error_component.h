#pragma once

#include "engine/ui/controls.h"
#include "ui/widgets/localized_text.h"

namespace client {

class GooglePlayGames;
class ShopCatalogue;

/// Stands where the shop can't be used, and leads to the sign-in if that would help.
class ShopErrorComponent : public Component {
 public:
  ShopErrorComponent();

  /// `nameKey` is the key of what {0} stands for.
  void SetCaption(std::string_view key, const std::string& nameKey) { _caption->SetTextOfKeys(key, {nameKey}); }

  void OnEnable() override;

 private:
  Inject<ShopCatalogue> _shop;
  Inject<GooglePlayGames> _games;
  Child<LocalizedText> _caption{"caption"};
  Child<Button> _button{"button"};
};

}  // namespace client
