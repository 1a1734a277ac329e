/*
 * Collects the request classes into one service, so that code needing several topics can hold a
 * single reference and reach each group through its member. It adds no logic or state of its own:
 * a call passes straight through the member to the group that makes the request. TimeServerMethods
 * is not among the members, so the server time can't be requested through here.
 */
#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

// Declarations are enough for the members below, but code that calls a method of a group must also
// include that group's header.
class AnalServerMethods;
class AuthServerMethods;
class AvatarsServerMethods;
class ChatServerMethods;
class CollectionsServerMethods;
class ConfigsServerMethods;
class GiftsServerMethods;
class LeagueServerMethods;
class LobbyServerMethods;
class MailsServerMethods;
class NotificationsServerMethods;
class OffersServerMethods;
class PlayerServerMethods;
class ShopServerMethods;
class SocialServerMethods;
class TableInvitesServerMethods;
class TechnicalWorksMethods;
class TournamentsServerMethods;
class TutorialServerMethods;

/// All requests to the server, grouped by topic. Each member has a header in `methods/`.
///
///   auto friends = co_await _serverMethods->Social->GetFriendsAsync();
class ServerMethods : public Service {
 public:
  Inject<SocialServerMethods> Social;
  Inject<ChatServerMethods> Chat;
  Inject<TableInvitesServerMethods> TableInvites;
  Inject<OffersServerMethods> Offers;
  Inject<ConfigsServerMethods> Configs;
  Inject<MailsServerMethods> Mails;
  Inject<ShopServerMethods> Shop;
  Inject<TechnicalWorksMethods> TechnicalWorks;
  Inject<PlayerServerMethods> Player;
  Inject<LobbyServerMethods> Lobby;
  Inject<AuthServerMethods> Auth;
  Inject<AvatarsServerMethods> Avatars;
  Inject<CollectionsServerMethods> Collections;
  Inject<TutorialServerMethods> Tutorial;
  Inject<LeagueServerMethods> League;
  Inject<TournamentsServerMethods> Tournaments;
  Inject<GiftsServerMethods> Gifts;
  Inject<AnalServerMethods> Anal;
  Inject<NotificationsServerMethods> Notifications;
};

}  // namespace client
