#include "service.h"

#include "engine/core/file.h"

namespace service {

namespace {

struct CurrentTime {
  std::int64_t Timestamp = 0;

  JSON(Timestamp)
};

net::Reply TellTime(const net::HttpRequest&) {
  return {.body = json::ToText(CurrentTime{std::time(nullptr)}, json::HubPayloads)};
}

}  // namespace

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

net::Routes MakeRoutes() { return {.answers = {{"/api/v1/time/currentTime", TellTime}}}; }

}  // namespace service
