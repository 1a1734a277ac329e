#pragma once

#include <cstdint>
#include <string>

namespace data {
struct ResourceData;
}  // namespace data

namespace client {

/// Base class for everything that receives analytics events. A derived class overrides only the methods for the events
/// that it needs.
class IAnalyticProvider {
 public:
  using Text = const std::string&;

  virtual ~IAnalyticProvider() = default;

  virtual void SetUserId(Text /*userId*/) {}
  virtual void LogAdImpression(Text /*platform*/, Text /*source*/, Text /*adUnitId*/, Text /*adFormat*/,
                               double /*revenue*/, Text /*currency*/) {}
  virtual void LogScreenShown(Text /*screenName*/) {}
  virtual void LogPopupShown(Text /*popupName*/) {}
  virtual void LogLoginButtonClicked(Text /*authProvider*/) {}
  virtual void LogLoginSuccess(Text /*authProvider*/) {}
  virtual void LogFirstGameAction() {}
  virtual void LogLoginFailed(Text /*authProvider*/, Text /*error*/) {}
  virtual void LogGameStarted() {}
  virtual void LogGameEnded() {}
  virtual void LogSmile(Text /*smileId*/) {}
  virtual void LogPhrase(Text /*phraseId*/) {}
  virtual void LogDailyBonusClaimed(int /*dayNum*/) {}
  virtual void LogEarnVirtualCurrency(const data::ResourceData&) {}
  virtual void LogSpendVirtualCurrency(const data::ResourceData&) {}
  virtual void LogLike() {}
  virtual void LogAvatarChange() {}
  virtual void LogMessageSent() {}
  virtual void LogSendFriendRequest() {}
  virtual void LogAcceptFriendRequest() {}
  virtual void LogDeclineFriendRequest() {}
  virtual void LogChipsLessThanFirstBet() {}
  virtual void LogChipsLessThanSecondBet() {}
  virtual void LogGamesPlayed_1() {}
  virtual void LogGamesPlayed_5() {}
  virtual void LogGamesPlayed_10() {}
  virtual void LogFirstLaunch() {}
  virtual void LogLobbyRoomSettingsChanged() {}
  virtual void LogAdRewardedLoadFailed(Text /*adNetwork*/, Text /*errorKey*/) {}
  virtual void LogOpenShop(std::int64_t /*chipsAmount*/, std::int64_t /*ticketsAmount*/) {}
  virtual void LogOpenContextShop(std::int64_t /*chipsAmount*/, std::int64_t /*ticketsAmount*/) {}
  virtual void LogOfferShowFromCycle(Text /*offerName*/) {}
  virtual void LogOfferTileClicked(Text /*offerName*/) {}
  virtual void LogErrorUnexpectedTableReset(Text /*errorKey*/) {}
  virtual void LogUserPermissionForNotifications(bool /*hasPermission*/) {}
  virtual void LogSocketDisconnectedWithError(Text /*errorKey*/, Text /*socketName*/) {}
  virtual void LogRoundEnded(int /*roundNumber*/) {}
};

}  // namespace client
