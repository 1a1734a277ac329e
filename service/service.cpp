/*
 * Builds one Service, lets the Add functions register their features on it, and turns the result
 * into the net::Routes that a server runs. The request, start and tick handlers share ownership of
 * the Service, so it lives at least as long as they do. The start handler fills in what depends on
 * the server's port, so it has to run before requests arrive. Once the last owner is gone, the
 * destructor settles what games and chats still have open.
 */
#include "service.h"

#include <utility>

#include "engine/core/file.h"
#include "engine/core/log.h"

namespace service {

net::Identity LoadOrCreateIdentity(const std::filesystem::path& folder) {
  std::optional<std::string> certificate = core::ReadFile(folder / "certificate.pem");
  std::optional<std::string> key = core::ReadFile(folder / "key.pem");
  // A certificate only works with its own key, so if either file is missing, both are replaced by
  // a new pair.
  if (certificate && key) {
    return {*certificate, *key};
  }
  net::Identity identity = net::MakeIdentity();
  core::WriteFile(folder / "key.pem", identity.key);
  core::WriteFile(folder / "certificate.pem", identity.certificate);
  return identity;
}

Service::~Service() {
  // An exception that left a destructor would terminate the process, so it is logged instead. If
  // FinishGames throws, the chats get no last tick.
  try {
    rooms.FinishGames();
    chats.Tick(/*seconds=*/60);  // long enough for the replies that bots still owe
  } catch (...) {
    core::LogException(std::current_exception());
  }
}

net::Routes MakeRoutes(const std::filesystem::path& folder, bool hasControlRoutes, ServiceSettings settings,
                       std::function<void()> onSafeToExit) {
  auto service = std::make_shared<Service>(folder, std::move(settings));
  AddSignInRoutes(*service);
  AddConfigRoutes(*service);
  AddProfileRoutes(*service);
  AddPhotoRoutes(*service);
  AddPages(*service);
  AddCollectionRoutes(*service);
  AddShopRoutes(*service);
  AddOfferRoutes(*service);
  AddSocialRoutes(*service);
  AddFriendshipRoutes(*service);
  AddGiftRoutes(*service);
  AddMailRoutes(*service);
  AddLeagueRoutes(*service);
  AddTournamentRoutes(*service);
  AddChatRoutes(*service);
  AddGlobalChatMethods(*service);
  AddTableLists(*service);
  AddRoomRoutes(*service);
  AddInviteRoutes(*service);
  AddSocialBots(*service, hasControlRoutes);
  if (hasControlRoutes) {
    AddControlRoutes(*service);
  }
  // The pages are copied here, so the Add functions must have filled them before.
  net::Routes routes{
      .defaultHandler = [service](const net::HttpRequest& request) { return service->api.Handle(request); },
      .pages = service->pages,
      .onStart =
          [service](const std::string& url) {
            // The port is only known once the server has started. A URL that ends in :45123 gives
            // the captcha key local-45123.
            service->url = url;
            service->accounts.picturesUrl = url + "/pictures/";
            // The client's captcha.html takes the port from the key, so that it finds the captcha of this service.
            service->api.captchaKey = "local-" + url.substr(url.rfind(':') + 1);
          },
      .onTick =
          [service, onSafeToExit = std::move(onSafeToExit)](double seconds) {
            if (onSafeToExit && !service->rooms.HasPlayingHumans()) {
              onSafeToExit();  // first, because the handlers may throw
            }
            for (const auto& onTick : service->tickHandlers) {
              onTick(seconds);
            }
          }};
  for (Hub* hub : service->hubs) {
    routes.hubs[hub->path] = hub->MakeHandlers();
  }
  return routes;
}

}  // namespace service
