/*
 * Maps analytics events to Firebase event names and parameters. AnalService calls the overrides,
 * nearly all of which end in Send, directly or through SendCurrency or SendGamesPlayed; SetUserId
 * goes to the service itself. Events without an override here, such as shop openings, offers,
 * ended rounds and socket errors, fall through to the empty methods of IAnalyticProvider and do
 * not reach Firebase.
 */
#pragma once

#include "client.h"
#include "data/resources.h"
#include "engine/core/scope.h"
#include "engine/device/store_services.h"
#include "ianalytic_provider.h"

namespace client {

/// Sends analytics events to Firebase. Does nothing on devices without Firebase.
class FirebaseAnalProvider : public Service, public IAnalyticProvider {
 public:
  void SetUserId(Text userId) override;
  void LogAdImpression(Text platform, Text source, Text adUnitId, Text adFormat, double revenue,
                       Text currency) override;
  void LogScreenShown(Text screenName) override { Send("screen_shown", {{"screen_name", screenName}}); }
  void LogPopupShown(Text popupName) override { Send("popup_shown", {{"popup_name", popupName}}); }
  void LogLoginButtonClicked(Text authProvider) override {
    Send("login_button_clicked", {{"auth_provider", authProvider}});
  }
  void LogLoginSuccess(Text authProvider) override { Send("login_success", {{"auth_provider", authProvider}}); }
  // The event name differs from the method name. The strings here are what Firebase groups events
  // by, so changing one starts a new event there.
  void LogFirstGameAction() override { Send("first_game_in_game_action"); }
  void LogLoginFailed(Text authProvider, Text error) override {
    Send("login_failed", {{"auth_provider", authProvider}, {"error", error}});
  }
  void LogGameStarted() override { Send("game_started"); }
  void LogGameEnded() override { Send("game_ended"); }
  void LogSmile(Text smileId) override { Send("game_send_smile", {{"smileId", smileId}}); }
  void LogPhrase(Text phraseId) override { Send("game_send_phrase", {{"phraseId", phraseId}}); }
  void LogDailyBonusClaimed(int dayNum) override;
  void LogEarnVirtualCurrency(const data::ResourceData& resource) override {
    SendCurrency("earn_virtual_currency", resource);
  }
  void LogSpendVirtualCurrency(const data::ResourceData& resource) override {
    SendCurrency("spend_virtual_currency", resource);
  }
  void LogLike() override { Send("social_avatar_like"); }
  void LogAvatarChange() override { Send("avatar_change"); }
  void LogMessageSent() override { Send("social_message_sent"); }
  void LogSendFriendRequest() override { Send("social_send_friendship_request"); }
  void LogAcceptFriendRequest() override { Send("social_accept_friendship_request"); }
  void LogDeclineFriendRequest() override { Send("social_decline_friendship_request"); }
  // The three milestones share the event "game_completed" and differ only in games_played, which
  // is 1, 5 or 10.
  void LogGamesPlayed_1() override { SendGamesPlayed(1); }
  void LogGamesPlayed_5() override { SendGamesPlayed(5); }
  void LogGamesPlayed_10() override { SendGamesPlayed(10); }
  void LogFirstLaunch() override { Send("first_launch"); }
  void LogUserPermissionForNotifications(bool hasPermission) override {
    // The flag is sent as an integer: 1 if permission is granted, otherwise 0.
    Send("user_permission_for_notifications", {{"has_permission", std::int64_t{hasPermission}}});
  }

 private:
  // The default for `parameters` lets events without details pass just a name.
  void Send(const std::string& event, const std::vector<device::StoreAnalytics::Parameter>& parameters = {});
  void SendCurrency(const std::string& event, const data::ResourceData& resource);
  void SendGamesPlayed(std::int64_t count) { Send("game_completed", {{"games_played", count}}); }

  // Empty on devices without Firebase, so it must be tested before each use. New events should go
  // through Send, which does this.
  InjectOptional<device::StoreAnalytics> _analytics;
};

}  // namespace client
