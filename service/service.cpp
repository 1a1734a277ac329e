#include "service.h"

#include <utility>

#include "engine/core/file.h"

namespace service {

net::Identity KeepIdentity(const std::filesystem::path& folder) {
  std::optional<std::string> certificate = core::ReadFile(folder / "certificate.pem");
  std::optional<std::string> key = core::ReadFile(folder / "key.pem");
  if (certificate && key) {
    return {*certificate, *key};
  }
  net::Identity identity = net::MakeIdentity();
  core::WriteFile(folder / "key.pem", identity.key);
  core::WriteFile(folder / "certificate.pem", identity.certificate);
  return identity;
}

using Clock = std::chrono::steady_clock;

net::Routes MakeRoutes(const std::filesystem::path& folder, bool hasControl, Situation situation) {
  auto service = std::make_shared<Service>(folder, std::move(situation));
  AddSignIn(*service);
  AddConfigs(*service);
  AddProfiles(*service);
  AddPhotos(*service);
  AddPages(*service);
  AddCollections(*service);
  AddShop(*service);
  AddOffers(*service);
  AddSocial(*service);
  AddFriendships(*service);
  AddGifts(*service);
  AddMails(*service);
  AddLeagues(*service);
  AddTournaments(*service);
  AddChats(*service);
  AddGlobalChat(*service);
  AddCrowd(*service);
  AddRooms(*service);
  AddInvites(*service);
  AddAcquaintances(*service, hasControl);
  if (hasControl) {
    AddControl(*service);
  }
  net::Routes routes{
      .answerOthers = [service](const net::HttpRequest& request) { return service->api.Answer(request); },
      .pages = service->pages,
      .begin =
          [service](const std::string& url) {
            service->url = url;
            service->accounts.pictures = url + "/pictures/";
            service->api.captchaKey = "local-" + url.substr(url.rfind(':') + 1);
          },
      .tick =
          [service, last = Clock::now()]() mutable {
            auto now = Clock::now();
            std::chrono::duration<double> passed = now - std::exchange(last, now);
            for (const auto& tick : service->ticks) {
              tick(passed.count());
            }
          }};
  for (Hub* hub : service->hubs) {
    routes.hubs[hub->path] = hub->ForServer();
  }
  return routes;
}

}  // namespace service
