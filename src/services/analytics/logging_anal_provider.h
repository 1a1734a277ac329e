/*
 * Turns each event of IAnalyticProvider into one log line, so that the event flow can be followed
 * on the device. AnalService registers this provider in its constructor if it exists, and calls it
 * after its own filtering and renaming, so the log shows what the providers receive and not what
 * the callers passed. Since the base methods are empty, a new event stays out of the log until it
 * gets an override here.
 */
#pragma once

#include "client.h"
#include "data/resources.h"
#include "engine/core/object.h"
#include "ianalytic_provider.h"

namespace client {

/// Writes every analytics event to the log.
class LoggingAnalProvider : public Service, public IAnalyticProvider {
 public:
  void SetUserId(Text userId) override { Write("SetUserId called with userId: " + userId); }
  void LogAdImpression(Text platform, Text source, Text adUnitId, Text adFormat, double revenue,
                       Text currency) override {
    // Calls LogInfo directly, because its placeholders also format the number `revenue`. The
    // prefix that Write would add is therefore part of the text.
    LogInfo(
        "[LoggingAnalProvider] LogAdImpression called with platform: {0}, source: {1}, adUnitName: {2}, "
        "adFormat: {3}, revenue: {4}, currency: {5}",
        platform, source, adUnitId, adFormat, revenue, currency);
  }
  void LogScreenShown(Text screenName) override { Write("LogScreenShown called with screenName: " + screenName); }
  void LogPopupShown(Text popupName) override { Write("LogPopupShown called with popupName: " + popupName); }
  void LogLoginButtonClicked(Text authProvider) override {
    Write("LogLoginButtonClicked called with authProvider: " + authProvider);
  }
  void LogLoginSuccess(Text authProvider) override {
    Write("LogLoginSuccess called with authProvider: " + authProvider);
  }
  // The logged name is not always the method name. To find this event, search the log for
  // "LogFirstGameInGameAction".
  void LogFirstGameAction() override { Write("LogFirstGameInGameAction called"); }
  void LogLoginFailed(Text authProvider, Text error) override {
    Write("LogLoginFailed called with authProvider: " + authProvider + ", error: " + error);
  }
  void LogGameStarted() override { Write("LogGameStarted called"); }
  void LogGameEnded() override { Write("LogGameEnded called"); }
  void LogSmile(Text smileId) override { Write("LogSmile called with smileId: " + smileId); }
  void LogPhrase(Text phraseId) override { Write("LogPhrase called with phraseId: " + phraseId); }
  void LogDailyBonusClaimed(int dayNum) override {
    Write("LogDailyBonusClaimed called with dayNum: " + std::to_string(dayNum));
  }
  // Only the fact is logged. The currency and the amount must be looked up in another provider's
  // output.
  void LogEarnVirtualCurrency(const data::ResourceData&) override { Write("LogEarnVirtualCurrency called"); }
  void LogSpendVirtualCurrency(const data::ResourceData&) override { Write("LogSpendVirtualCurrency called"); }
  void LogLike() override { Write("LogLike called"); }
  void LogAvatarChange() override { Write("LogAvatarChange called"); }
  void LogMessageSent() override { Write("LogMessageSent called"); }
  // Appears in the log as "LogAddFriend".
  void LogSendFriendRequest() override { Write("LogAddFriend called"); }
  void LogAcceptFriendRequest() override { Write("LogAcceptFriendRequest called"); }
  void LogDeclineFriendRequest() override { Write("LogDeclineFriendRequest called"); }
  // The numbers in this text and the next are fixed, while AnalService compares the chips with the
  // first two bets it is given. The lines tell which of the two limits was missed, not how high it
  // was.
  void LogChipsLessThanFirstBet() override { Write("LogChipsLessThan100 called"); }
  void LogChipsLessThanSecondBet() override { Write("LogChipsLessThan500 called"); }
  void LogGamesPlayed_1() override { Write("LogGamesPlayed_1 called"); }
  void LogGamesPlayed_5() override { Write("LogGamesPlayed_5 called"); }
  void LogGamesPlayed_10() override { Write("LogGamesPlayed_10 called"); }
  void LogFirstLaunch() override { Write("LogFirstLaunch called"); }
  void LogLobbyRoomSettingsChanged() override { Write("LogLobbyRoomSettingsChanged called"); }
  // The parameters are unnamed here and in several methods below because their values are not
  // written.
  void LogAdRewardedLoadFailed(Text, Text) override { Write("AdRewardedLoadFailed called"); }
  void LogOpenShop(std::int64_t, std::int64_t) override { Write("LogOpenShop called"); }
  void LogOpenContextShop(std::int64_t, std::int64_t) override { Write("LogOpenContextShop called"); }
  void LogOfferShowFromCycle(Text) override { Write("LogOfferShowFromCycle called"); }
  void LogOfferTileClicked(Text) override { Write("LogOfferTileClicked called"); }
  void LogErrorUnexpectedTableReset(Text) override { Write("LogErrorUnexpectedTableReset called"); }
  void LogUserPermissionForNotifications(bool hasPermission) override {
    // The first literal must become a std::string, because two C strings cannot be joined with +.
    Write(std::string("LogUserPermissionForNotifications with hasPermission: ") + (hasPermission ? "True" : "False"));
  }
  void LogSocketDisconnectedWithError(Text, Text) override { Write("LogSocketDisconnectedWithError called"); }
  void LogRoundEnded(int) override { Write("LogRoundEnded called"); }

 private:
  // Adds the prefix by which these lines can be filtered in the log.
  static void Write(const std::string& text) { LogInfo("[LoggingAnalProvider] " + text); }
};

}  // namespace client
