#pragma once

#include "data/technical_works.h"
#include "social_notification_popup.h"

namespace client {

/// A toast that announces server maintenance to a player at a table.
class TechnicalWorksSocialNotificationPopup : public SocialNotificationPopup {
 public:
  void Initialize(const data::TechnicalWorksDataResponse&) {}

 private:
  bool SkipNotificationsAllowedCheck() const override { return true; }
};

}  // namespace client
