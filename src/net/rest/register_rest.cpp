/*
 * Adds the REST callers and the classes of API methods to a scope, so that they can be injected.
 * The method classes depend on the callers and in some cases on each other, so removing one
 * registration also affects the classes that inject it.
 */
#include "register_rest.h"

#include "authorized_rest_service.h"
#include "methods/anal_server_methods.h"
#include "methods/auth_server_methods.h"
#include "methods/avatars_server_methods.h"
#include "methods/chat_server_methods.h"
#include "methods/collections_server_methods.h"
#include "methods/configs_server_methods.h"
#include "methods/gifts_server_methods.h"
#include "methods/league_server_methods.h"
#include "methods/lobby_server_methods.h"
#include "methods/mails_server_methods.h"
#include "methods/notifications_server_methods.h"
#include "methods/offers_server_methods.h"
#include "methods/player_server_methods.h"
#include "methods/shop_server_methods.h"
#include "methods/social_server_methods.h"
#include "methods/table_invites_server_methods.h"
#include "methods/technical_works_methods.h"
#include "methods/tournaments_server_methods.h"
#include "methods/tutorial_server_methods.h"
#include "rest_http_client.h"
#include "rest_service.h"
#include "server_methods.h"
#include "time_server_methods.h"

namespace client {

void RegisterRestCore(Scope& scope) {
  scope.Singleton<TimeServerMethods>();
  // TechnicalWorksMethods injects RestService directly, while the invitation, tournament and
  // tutorial methods go through AuthorizedRestService, so both are needed.
  scope.Singleton<RestService>();
  scope.Singleton<AuthorizedRestService>();
  scope.Singleton<AnalServerMethods>();
  scope.Singleton<AuthServerMethods>();
  scope.Singleton<AvatarsServerMethods>();
  scope.Singleton<ChatServerMethods>();
  scope.Singleton<CollectionsServerMethods>();
  scope.Singleton<ConfigsServerMethods>();
  scope.Singleton<GiftsServerMethods>();
  scope.Singleton<LeagueServerMethods>();
  scope.Singleton<LobbyServerMethods>();
  scope.Singleton<MailsServerMethods>();
  scope.Singleton<NotificationsServerMethods>();
  scope.Singleton<OffersServerMethods>();
  scope.Singleton<PlayerServerMethods>();
  scope.Singleton<ShopServerMethods>();
  scope.Singleton<SocialServerMethods>();
  scope.Singleton<TableInvitesServerMethods>();
  // Also needs IConnectionNotice, which is injected lazily and used only after a failed status
  // request.
  scope.Singleton<TechnicalWorksMethods>();
  // Needs LobbyServerMethods as well, to look up the outcome of resuming a series.
  scope.Singleton<TournamentsServerMethods>();
  scope.Singleton<TutorialServerMethods>();
  scope.Singleton<ServerMethods>();
}

}  // namespace client
