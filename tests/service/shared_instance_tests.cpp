/*
 * Runs the local_service program as real processes and checks that clients of one folder share a
 * service, which ends when it is no longer needed. Clients are imitated by shared locks on a file,
 * and a service's exit shows as the end of its output. Because ~SharedService waits for the exit,
 * the client locks have to be closed before a running service goes out of scope.
 */
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <thread>

#include "engine/core/file.h"
#include "engine/net/network.h"
#include "service/shared_instance.h"
#include "service_test.h"
#include "table_player.h"

namespace service {

namespace {

/// Locks the file like a client that starts. Closing the returned file descriptor has the same effect as its exit.
int LockAsClient(const std::filesystem::path& folder) {
  std::filesystem::create_directories(folder);
  // The lock belongs to the open file, not to the process. Without O_CLOEXEC, a service started
  // later would inherit the descriptor and keep the lock after the test has closed its own.
  int client = open((folder / "clients").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  EXPECT_EQ(flock(client, LOCK_SH | LOCK_NB), 0) << "clients must not have to wait";
  return client;
}

/// The process that a client starts to find or start the shared service.
class SharedService {
 public:
  // The shell is replaced by the service through exec, so pclose waits for the service itself.
  explicit SharedService(const std::filesystem::path& folder)
      : _output(popen(("exec ./local_service " + folder.string() + " --shared --control").c_str(), "re")),
        url(ReadLine()) {}

  /// Waits until the process has exited.
  ~SharedService() { pclose(_output); }

  // Blocks until the process prints another line or its output ends. An empty line would still
  // contain its line break.
  bool HasEnded() { return ReadLine().empty(); }

 private:
  std::string ReadLine() {
    char line[100] = "";
    return fgets(line, sizeof line, _output) ? line : "";
  }

  // Has to stay above url, whose initializer already reads from it.
  FILE* _output;

 public:
  const std::string url;
};

TEST(SharedInstance, KeepsOneServiceWhileClientsRun) {
  TemporaryFolder folder;
  std::filesystem::path path = folder;
  int client = LockAsClient(path);
  auto first = std::make_unique<SharedService>(path);
  EXPECT_TRUE(first->url.starts_with("https://localhost:"));
  {
    SharedService second(path);
    EXPECT_EQ(second.url, first->url);
    EXPECT_TRUE(second.HasEnded());
  }

  // SIGKILL leaves the service no chance to clean up, so the file still names the dead process
  // when the next one starts.
  kill(std::atoi(core::ReadFile(path / "running")->c_str()), SIGKILL);
  EXPECT_TRUE(first->HasEnded());
  SharedService next(path);
  EXPECT_NE(next.url, first->url);
  EXPECT_EQ(SharedService(path).url, next.url);

  std::ofstream(path / "running") << "1 " << next.url;  // the process id of a service in a container
  EXPECT_THROW(SharedInstance(path).FindUrlOrAcquireLock(), std::runtime_error);

  close(client);
  EXPECT_TRUE(next.HasEnded());
}

using SharedInstanceTest = ServiceTest;

TEST_F(SharedInstanceTest, WaitsForAPlayerWhoIsInAGame) {
  std::filesystem::path path = folder / "shared";
  int client = LockAsClient(path);
  SharedService service(path);
  // The fixture's scope is replaced, since this service is another process on the real network.
  // Its certificate is read only after SharedService has received the url.
  scope = core::Scope::Create("real network", [&](core::Scope& scope) {
    net::RegisterNetwork(scope, {.selfSignedServer = {"localhost", *core::ReadFile(path / "certificate.pem")}});
  });
  auto giveTimeToTheService = [] { std::this_thread::sleep_for(std::chrono::milliseconds(1)); };
  loop.Input.Add(std::make_shared<core::Gate>(), giveTimeToTheService);
  address = service.url.substr(0, service.url.find('\n'));
  ConfigureService(R"({"opponentDelay":0,"opponentWhims":0,"roomPause":0})");
  std::int64_t id = SignIn().PlayerId;
  auto room = Get<data::RoomConnectionData>("POST /api/v1/quarn/lobby/play",
                                            R"({"bet":500,"isPrivate":false,"gameSetting":{"seats":2,"deckSize":24}})");
  auto& player = scope->Make<TablePlayer<data::QuarnGame>>(id, token, room);
  EXPECT_EQ(Await(player.hub.Start()), "");
  EXPECT_TRUE(RunUntil([&] { return player.lastUpdate.IsInGame(); }));
  player.isPlaying = false;

  close(client);
  // Gives the service time to exit by mistake. The request below shows that it still runs and kept
  // the room.
  std::this_thread::sleep_for(std::chrono::milliseconds(500));
  close(LockAsClient(path));  // the player returns
  EXPECT_EQ(Get<data::RoomConnectionData>("GET /api/v1/lobby/connectionData").RoomId, room.RoomId);
  std::string missTurn = R"({"playerId":)" + std::to_string(id) + R"(,"seconds":40})";
  // Repeats until the request no longer succeeds. With no client and no game left, the service has
  // to end.
  while (Fetch("POST /control/table", missTurn).status == 200) {
  }
  EXPECT_TRUE(service.HasEnded());
}

}  // namespace

}  // namespace service
