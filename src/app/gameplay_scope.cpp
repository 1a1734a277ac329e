/*
 * Creates and disposes the scope with the services of a play session. Begin replaces a running
 * scope with a fresh child of the core scope, so these services lose their state while those of
 * the core live on. ApplicationServices calls End to stop play, for example when the account
 * changes. Rooms are opened as children of this scope.
 */
#include "gameplay_scope.h"

#include "competitions/register_competitions.h"
#include "developers/register_developers.h"
#include "economy/register_economy.h"
#include "engine/json/enumerator.h"
#include "game/cards/register_cards.h"
#include "game/domino/register_domino.h"
#include "game/screens/replay_room.h"
#include "game_room_scope.h"
#include "lobby/register_lobby.h"
#include "net/hubs/register_hubs.h"
#include "offers/register_offers.h"
#include "players/collections/register_collections.h"
#include "profile/dialogs/register_dialogs.h"
#include "profile/photos/register_photos.h"
#include "room/register_room.h"
#include "runtime/app_runtime_config.h"
#include "runtime/gameplay_events.h"
#include "services/register_services.h"
#include "social/mail/register_mail.h"
#include "social/register_social.h"
#include "sockets_watcher.h"
#include "startup/register_startup.h"
#include "util/diagnostic_stop_watch.h"

namespace client {

Scope& GameplayScope::Begin() {
  // At most one gameplay scope exists at a time, so Begin can also be used to restart.
  End();
  // Started after the old scope is gone, so its disposal isn't measured.
  DiagnosticStopWatch::Start("init");
  const BuildProfile& profile = _config->Profile();
  LogInfo("Application version: {0}, build number: {1}, platform: {2} environment: {3}", AppRuntimeConfig::GetVersion(),
          profile.BuildNum, json::NameOf(profile.BuildPlatform), profile.Name);
  Scope& scope = _core.CreateChild("gameplay", [](Scope& gameplay) {
    gameplay.Singleton<GameplayEvents>();
    RegisterHubsServices(gameplay);
    RegisterGameplayServices(gameplay);
    RegisterCollectionsServices(gameplay);
    RegisterPhotosServices(gameplay);
    RegisterProfileServices(gameplay);
    RegisterEconomyServices(gameplay);
    RegisterMailServices(gameplay);
    RegisterCompetitionServices(gameplay);
    RegisterLobbyServices(gameplay);
    // Belongs here and not in the core, because it attaches rooms to the scope in which it is
    // constructed.
    gameplay.Singleton<GameRoomScope>().As<IGameRoomScope>();
    RegisterRoomServices(gameplay);
    RegisterSocialServices(gameplay);
    RegisterOffersServices(gameplay);
    RegisterCardsServices(gameplay, "assets", "made");
    RegisterDominoServices(gameplay, "assets");
    gameplay.Singleton<ReplayRoom>();
    RegisterDevelopersServices(gameplay);
    gameplay.Singleton<SocketsWatcher>().As<IConnectionWatcher>();
    RegisterStartupServices(gameplay);
  });
  _scope = scope.weak_from_this();
  return scope;
}

void GameplayScope::End() {
  // The shared pointer keeps the scope alive until Dispose has returned.
  if (std::shared_ptr<Scope> scope = _scope.lock()) {
    // Cleared first, so that a nested call to End during the disposal finds nothing to dispose.
    _scope.reset();
    scope->Dispose();
  }
}

}  // namespace client
