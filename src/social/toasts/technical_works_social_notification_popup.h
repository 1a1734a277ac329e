#pragma once

#include "data/technical_works.h"
#include "social_notification_popup.h"

namespace client {

/// Says at a table that the service will be worked on.
class TechnicalWorksSocialNotificationPopup : public SocialNotificationPopup {
 public:
  void Initialize(const data::TechnicalWorksDataResponse&) {}

 private:
  bool SkipNotificationsAllowedCheck() const override { return true; }
};

}  // namespace client
