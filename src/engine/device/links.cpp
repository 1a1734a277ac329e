/*
 * Passes links between processes of one user over Unix datagram sockets. Each running client binds
 * a socket, named after its process id, in a common folder. Send writes the link to the sockets it
 * finds there, and OnTick in the receiving client raises Opened. Receivers don't reply, so the
 * result of Send counts the datagrams that were accepted.
 */
#include "links.h"

#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <array>

#include "folders.h"

namespace device {

namespace {

constexpr std::size_t LongestLink = 8192;

/// Where each client that runs has a socket.
std::filesystem::path Meeting() {
  const char* own = std::getenv("XDG_RUNTIME_DIR");
  std::filesystem::path folder = (own && *own ? std::filesystem::path(own) : Folders::In("").cache) / "quarn-links";
  std::error_code error;  // without it there are no links
  std::filesystem::create_directories(folder, error);
  std::filesystem::permissions(folder, std::filesystem::perms::owner_all, error);
  return folder;
}

sockaddr_un AddressOf(const std::filesystem::path& path) {
  sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
  // Leaves out the last byte, which stays zero and terminates the path.
  path.native().copy(address.sun_path, sizeof address.sun_path - 1);
  return address;
}

const sockaddr* General(const sockaddr_un& address) { return reinterpret_cast<const sockaddr*>(&address); }

int MakeSocket() { return socket(AF_UNIX, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0); }

}  // namespace

Links::Links() : _path(Meeting() / std::to_string(getpid())), _socket(MakeSocket()) {
  // A file left by an earlier process with the same id would make bind fail.
  unlink(_path.c_str());
  sockaddr_un address = AddressOf(_path);
  if (bind(_socket, General(address), sizeof address) != 0) {
    core::LogWarning("Links can't be received.");
  }
}

void Links::OnDispose() {
  close(_socket);
  unlink(_path.c_str());
}

void Links::OnTick() {
  std::array<char, LongestLink> link;
  // The socket doesn't block, so recv returns -1 once the queue is empty. An empty link gives 0
  // and also ends the loop; links behind it wait for the next tick.
  for (ssize_t size; (size = recv(_socket, link.data(), link.size(), 0)) > 0;) {
    Opened.Raise(std::string(link.data(), static_cast<std::size_t>(size)));
  }
}

/// What a client has left that ended badly is cleared away.
int Links::Send(const std::string& link) {
  int sender = MakeSocket();
  int heard = 0;
  std::error_code error;  // as where no client can be reached
  for (const auto& file : std::filesystem::directory_iterator(Meeting(), error)) {
    sockaddr_un address = AddressOf(file.path());
    if (sendto(sender, link.data(), link.size(), 0, General(address), sizeof address) >= 0) {
      ++heard;
    } else if (errno == ECONNREFUSED) {
      // The file is still there, but no process has its socket open. After other errors, such as a
      // full queue, the file stays.
      unlink(file.path().c_str());
    }
  }
  close(sender);
  return heard;
}

}  // namespace device
