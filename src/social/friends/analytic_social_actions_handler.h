/*
 * Turns three of the friendship notifications from SocialService into analytics calls. OnStart()
 * subscribes to the service, and nothing is logged before that. The other notifications keep the
 * empty default implementations of ISocialActionsHandler, so they leave no trace in analytics.
 */
#pragma once

#include "services/analytics/anal_service.h"
#include "social_service.h"

namespace client {

/// Reports friend requests and their outcome to analytics.
class AnalyticSocialActionsHandler : public Service, public ISocialActionsHandler {
 public:
  void OnStart() override { _socialService->SocialActionsHandlers.Add(this); }

  void OnFriendshipRequestSent(const data::PlayerPublic&) override { _analytics->LogSendFriendRequest(); }
  void OnFriendshipAccepted(const data::FriendshipData&) override { _analytics->LogAcceptFriendRequest(); }
  void OnFriendshipAborted(const data::FriendshipAbortedData&) override { _analytics->LogDeclineFriendRequest(); }

 private:
  Inject<AnalService> _analytics;
  Inject<SocialService> _socialService;
};

}  // namespace client
