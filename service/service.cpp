#include "service.h"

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

net::Routes MakeRoutes(const std::filesystem::path& folder, bool hasControl) {
  auto service = std::make_shared<Service>(folder);
  for (auto add : {AddSignIn, AddConfigs, AddProfiles, AddPhotos, AddPages, AddSocial, AddCrowd, AddRooms, AddInvites}) {
    add(*service);
  }
  if (hasControl) {
    AddControl(*service);
  }
  net::Routes routes{
      .answerOthers = [service](const net::HttpRequest& request) { return service->api.Answer(request); },
      .begin =
          [service](const std::string& url) {
            service->url = url;
            service->accounts.pictures = url + "/pictures/";
            service->api.captchaKey = "local-" + url.substr(url.rfind(':') + 1);
          },
      .tick =
          [service] {
            for (const auto& tick : service->ticks) {
              tick(0.1);
            }
          }};
  for (Hub* hub : service->hubs) {
    routes.hubs[hub->path] = hub->ForServer();
  }
  return routes;
}

}  // namespace service
