#include "service.h"

#include <fstream>
#include <iterator>
#include <stdexcept>

namespace service {

namespace {

struct CurrentTime {
  std::int64_t Timestamp = 0;

  JSON(Timestamp)
};

std::string Read(const std::filesystem::path& path) {
  std::ifstream file(path);
  return {std::istreambuf_iterator<char>(file), {}};
}

void Write(const std::filesystem::path& path, const std::string& text) {
  std::ofstream file(path);
  std::filesystem::permissions(path, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
  if (!(file << text << std::flush)) {
    throw std::runtime_error("nothing can be written to " + path.string());
  }
}

net::Reply TellTime(const net::HttpRequest&) {
  return {.body = json::ToText(CurrentTime{std::time(nullptr)}, json::HubPayloads)};
}

}  // namespace

net::Identity KeepIdentity(const std::filesystem::path& folder) {
  std::filesystem::path certificate = folder / "certificate.pem";
  std::filesystem::path key = folder / "key.pem";
  if (std::filesystem::exists(certificate) && std::filesystem::exists(key)) {
    return {Read(certificate), Read(key)};
  }
  std::filesystem::create_directories(folder);
  net::Identity identity = net::MakeIdentity();
  Write(key, identity.key);
  Write(certificate, identity.certificate);
  return identity;
}

net::Routes MakeRoutes() { return {.answers = {{"/api/v1/time/currentTime", TellTime}}}; }

}  // namespace service
