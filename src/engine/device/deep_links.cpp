#include "deep_links.h"

#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <array>

#include "folders.h"

namespace device {

namespace {

constexpr std::size_t MaxLinkSize = 8192;

std::filesystem::path RuntimeFolder() {
  const char* folder = std::getenv("XDG_RUNTIME_DIR");
  bool isSet = folder && *folder;
  return isSet ? std::filesystem::path(folder) : Folders::CreateIn("").cache;
}

/// Returns the folder that contains a socket for each running client.
std::filesystem::path SocketFolder() {
  std::filesystem::path folder = RuntimeFolder() / "quarn-links";
  std::error_code error;  // ignored: without the folder, only deep links do not work
  std::filesystem::create_directories(folder, error);
  std::filesystem::permissions(folder, std::filesystem::perms::owner_all, error);
  return folder;
}

sockaddr_un AddressOf(const std::filesystem::path& path) {
  sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
  path.native().copy(address.sun_path, sizeof address.sun_path - 1);
  return address;
}

const sockaddr* AsSockaddr(const sockaddr_un& address) { return reinterpret_cast<const sockaddr*>(&address); }

int MakeSocket() { return socket(AF_UNIX, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0); }

/// Returns the next link, or an empty string if there is none.
std::string ReceiveLink(int socket) {
  std::array<char, MaxLinkSize> link;
  ssize_t size = recv(socket, link.data(), link.size(), 0);
  return size > 0 ? std::string(link.data(), size) : "";
}

}  // namespace

DeepLinks::DeepLinks() : _path(SocketFolder() / std::to_string(getpid())), _socket(MakeSocket()) {
  unlink(_path.c_str());  // a crashed client with the same process id may have left its socket
  sockaddr_un address = AddressOf(_path);
  if (bind(_socket, AsSockaddr(address), sizeof address) != 0) {
    core::LogWarning("Can't listen for deep links");
  }
}

void DeepLinks::OnDispose() {
  close(_socket);
  unlink(_path.c_str());
}

void DeepLinks::OnTick() {
  for (std::string link = ReceiveLink(_socket); !link.empty(); link = ReceiveLink(_socket)) {
    Opened.Raise(link);
  }
}

/// Also removes the sockets of crashed clients.
int DeepLinks::Send(const std::string& link) {
  int sender = MakeSocket();
  int receiverCount = 0;
  std::error_code error;  // ignored: without the folder, no client is running
  for (const auto& file : std::filesystem::directory_iterator(SocketFolder(), error)) {
    sockaddr_un address = AddressOf(file.path());
    if (sendto(sender, link.data(), link.size(), 0, AsSockaddr(address), sizeof address) >= 0) {
      ++receiverCount;
    } else if (errno == ECONNREFUSED) {
      unlink(file.path().c_str());
    }
  }
  close(sender);
  return receiverCount;
}

}  // namespace device
