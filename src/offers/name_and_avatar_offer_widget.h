#pragma once

#include "offer_widget_component.h"

namespace client {

class PlayerProfileService;

class NameAndAvatarOfferWidget : public OfferWidgetComponent {
 public:
  NameAndAvatarOfferWidget();

 private:
  void ShowOffer() override;
  std::pair<std::string, std::string> GetNameAndAvatar() const;

  Inject<PlayerProfileService> _profile;
  std::pair<std::string, std::string> _nameAndAvatar = GetNameAndAvatar();
};

}  // namespace client
