#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <unistd.h>

#include <csignal>
#include <fstream>

#include "engine/core/file.h"
#include "service/shared_instance.h"
#include "temporary_folder.h"

namespace service {

namespace {

/// The process that a client starts to find or start the shared service.
class SharedService {
 public:
  explicit SharedService(const std::filesystem::path& folder)
      : _output(popen(("exec ./local_service " + folder.string() + " --shared").c_str(), "re")), url(ReadLine()) {}

  /// Waits until the process has exited.
  ~SharedService() { pclose(_output); }

  bool HasEnded() { return ReadLine().empty(); }

 private:
  std::string ReadLine() {
    char line[100] = "";
    return fgets(line, sizeof line, _output) ? line : "";
  }

  FILE* _output;

 public:
  const std::string url;
};

TEST(SharedInstance, KeepsOneServiceWhileClientsRun) {
  TemporaryFolder folder;
  std::filesystem::path path = folder;
  int client = open((path / "clients").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  flock(client, LOCK_SH);
  auto first = std::make_unique<SharedService>(path);
  EXPECT_TRUE(first->url.starts_with("https://localhost:"));
  {
    SharedService second(path);
    EXPECT_EQ(second.url, first->url);
    EXPECT_TRUE(second.HasEnded());
  }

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

}  // namespace

}  // namespace service
