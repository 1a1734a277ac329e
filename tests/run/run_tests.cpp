// Almost all other tests run the client and the service in one process. This one starts the programs with ./run and
// uses the client's window, as players do. So it notices if one of the programs ends too early, or never.

#include <gtest/gtest.h>
// X11 comes after all headers that its macros would break.
#include <X11/Xlib.h>
#include <X11/extensions/XTest.h>
#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <fstream>
#include <functional>
#include <map>
#include <thread>
#include <vector>

#include "engine/core/file.h"
#include "temporary_folder.h"

namespace {

namespace fs = std::filesystem;
using namespace std::chrono_literals;

/// A position in the window, which has the size of docs/client.png.
struct Position {
  int x;
  int y;
};

constexpr Position CollectButton{270, 615};  // in the popup that greets new players
constexpr Position PlayButton{80, 535};
constexpr Position ReadyButton{80, 625};  // wherever it is: it moves down if nobody can raise the bet
constexpr Position SurrenderButton{45, 50};
constexpr Position ConfirmSurrenderButton{80, 535};

/// Checks the condition every 50 ms. Returns false after a minute, which is long enough for a busy machine.
bool WaitUntil(const std::function<bool()>& condition) {
  auto deadline = std::chrono::steady_clock::now() + 1min;
  while (!condition()) {
    if (std::chrono::steady_clock::now() > deadline) {
      return false;
    }
    std::this_thread::sleep_for(50ms);
  }
  return true;
}

/// A display that nobody sees, and its mouse.
class Desktop {
 public:
  Desktop() {
    char number[10] = "";
    if (!fgets(number, sizeof number, _server)) {    // waits until the display can be used
      throw std::runtime_error("Xvfb can't start");  // or the test would click on the developer's desktop
    }
    setenv("DISPLAY", (":" + std::to_string(std::atoi(number))).c_str(), 1);
    _display = XOpenDisplay(nullptr);
  }
  Desktop(const Desktop&) = delete;
  Desktop& operator=(const Desktop&) = delete;
  ~Desktop() { XCloseDisplay(_display); }

  Window FindTopWindow() const {
    Window root = 0;
    Window parent = 0;
    Window* windows = nullptr;  // from bottom to top
    unsigned count = 0;
    XQueryTree(_display, DefaultRootWindow(_display), &root, &parent, &windows, &count);
    Window top = count > 0 ? windows[count - 1] : 0;
    XFree(windows);
    return top;
  }

  void Tap(Window window, Position position) const {
    constexpr unsigned LeftButton = 1;
    constexpr unsigned long DurationMilliseconds = 100;
    XRaiseWindow(_display, window);
    XWarpPointer(_display, 0, window, 0, 0, 0, 0, position.x, position.y);
    XTestFakeButtonEvent(_display, LeftButton, True, 0);
    XTestFakeButtonEvent(_display, LeftButton, False, DurationMilliseconds);
    XSync(_display, False);
  }

  /// Asks the program to close its window, like the button in a window's title bar.
  void Close(Window window) const {
    XEvent event{.xclient = {.type = ClientMessage,
                             .window = window,
                             .message_type = XInternAtom(_display, "WM_PROTOCOLS", False),
                             .format = 32}};
    event.xclient.data.l[0] = static_cast<long>(XInternAtom(_display, "WM_DELETE_WINDOW", False));
    XSendEvent(_display, window, False, NoEventMask, &event);
    XSync(_display, False);
  }

 private:
  // Ends with this process. This also ends the clients of a test that was interrupted.
  FILE* _server =
      popen("exec setpriv --pdeathsig TERM Xvfb -displayfd 1 -screen 0 1280x1100x24 -dpi 96 2> /dev/null", "re");
  Display* _display;
};

/// A player who starts the client with ./run.
class Player {
 public:
  Player(const char* name, const Desktop& desktop, const fs::path& project)
      : _desktop(desktop), _command(project / "run"), _log(project / name) {}

  void StartClient() {
    int log = creat(_log.c_str(), 0600);  // without the lines of the last start
    _run = fork();
    if (_run == 0) {
      dup2(log, STDOUT_FILENO);
      dup2(log, STDERR_FILENO);
      execl(_command.c_str(), "run", nullptr);
      _exit(1);
    }
    close(log);
    EXPECT_TRUE(WaitForLog("Push screen: PreloaderScreen"));
    _window = _desktop.FindTopWindow();
  }

  /// Waits until the client has logged the text since its start.
  bool WaitForLog(const std::string& text, const std::function<void()>& beforeEachCheck = [] {}) const {
    bool isLogged = WaitUntil([&] {
      beforeEachCheck();
      return ReadLog().find(text) != std::string::npos;
    });
    if (!isLogged) {
      std::cout << ReadLog() << "This is missing in the log above: " << text << '\n';
    }
    return isLogged;
  }

  /// Taps the next of these buttons once per second, from the first again after the last, until the client has logged
  /// the text. Once is not enough, because screens ignore taps while they open.
  bool TapUntilLogged(const std::vector<Position>& buttons, const std::string& text) const {
    constexpr int ChecksPerTap = 20;
    int checkCount = 0;
    return WaitForLog(text, [&] {
      if (checkCount % ChecksPerTap == 0) {
        _desktop.Tap(_window, buttons[checkCount / ChecksPerTap % buttons.size()]);
      }
      ++checkCount;
    });
  }

  void CloseWindow() const { _desktop.Close(_window); }

  /// Waits until ./run has ended, and returns its status: 0 if there was no error.
  int WaitForExit() const {
    int status = -1;
    WaitUntil([&] { return waitpid(_run, &status, WNOHANG) == _run; });
    return status;
  }

 private:
  std::string ReadLog() const { return core::ReadFile(_log).value_or(""); }

  const Desktop& _desktop;
  const fs::path _command;
  const fs::path _log;
  pid_t _run = 0;
  Window _window = 0;
};

/// Runs ./run in a copy of the project where everything is already built, so that it neither builds anything nor uses
/// the developer's data.
class RunTest : public testing::Test {
 protected:
  RunTest() {
    fs::create_directories(project / "tools");
    std::ofstream(project / "tools/common.sh") << "source " << fs::absolute("source/tools/common.sh") << "\n"
                                               << "install_packages() { :; }\n"
                                               << "build() { :; }\n";
    fs::copy_file("source/run", project / "run");
    fs::create_directories(buildFolder);
    for (const auto& file : fs::directory_iterator(".")) {
      fs::create_symlink(fs::absolute(file), buildFolder / file.path().filename());
    }
    // Where ./run registers the client with the desktop, and where clients find each other.
    for (const char* folder : {"XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_RUNTIME_DIR"}) {
      setenv(folder, project.c_str(), 1);
    }
    setenv("DBUS_SESSION_BUS_ADDRESS", "", 1);    // or the client would use the developer's keyring
    setenv("ASAN_OPTIONS", "detect_leaks=0", 1);  // graphics drivers leak memory
  }

  ~RunTest() override {
    for (const auto& [name, process] : FindPrograms()) {
      kill(process, SIGKILL);
    }
  }

  /// Returns all running programs that ./run has started, by name.
  std::multimap<std::string, pid_t> FindPrograms() const {
    std::multimap<std::string, pid_t> programs;
    for (const auto& process : fs::directory_iterator("/proc")) {
      std::error_code ignored;  // not a process, or it has just ended
      if (fs::read_symlink(process.path() / "cwd", ignored) == buildFolder) {
        std::string name = fs::read_symlink(process.path() / "exe", ignored).filename();
        programs.emplace(name, std::stoi(process.path().filename()));
      }
    }
    return programs;
  }

  TemporaryFolder folder;
  const fs::path project = fs::canonical(folder);
  const fs::path buildFolder = project / "build/release";
  Desktop desktop;
};

TEST_F(RunTest, TheServiceRunsUntilNobodyPlays) {
  const std::string isInGame = R"("roomState": "Gameplay")";  // a part of what the service sends
  const std::string isGameOver = R"("outcome": ")";
  // By then, a service that wrongly ends with the last client has ended.
  auto giveTimeToTheService = [] { std::this_thread::sleep_for(1s); };

  Player ann("Ann", desktop, project);
  ann.StartClient();
  ASSERT_TRUE(ann.WaitForLog("Push popup: TutorialRewardPopup"));
  ASSERT_TRUE(ann.TapUntilLogged({CollectButton}, "Remove popup: TutorialRewardPopup"));
  ASSERT_TRUE(ann.TapUntilLogged({PlayButton}, "Play game"));
  ASSERT_TRUE(ann.WaitForLog("Push screen: CheckingStateScreen"));
  ASSERT_TRUE(ann.TapUntilLogged({ReadyButton}, isInGame));

  ann.CloseWindow();
  EXPECT_EQ(ann.WaitForExit(), 0);
  giveTimeToTheService();
  ann.StartClient();
  ASSERT_TRUE(ann.WaitForLog(isInGame)) << "whoever closes the window must not lose the game";

  kill(FindPrograms().find("client")->second, SIGKILL);
  ann.WaitForExit();
  giveTimeToTheService();
  ann.StartClient();
  ASSERT_TRUE(ann.WaitForLog(isInGame)) << "whoever's client crashes must not lose the game";

  Player ben("Ben", desktop, project);
  ben.StartClient();
  ASSERT_TRUE(ben.WaitForLog("Push screen: LobbyScreen"));
  EXPECT_TRUE(WaitUntil([&] { return FindPrograms().count("local_service") == 1; })) << "clients must share a service";

  // More than once if needed, because the client closes the dialog when the time for a turn runs out.
  ASSERT_TRUE(ann.TapUntilLogged({SurrenderButton, ConfirmSurrenderButton}, isGameOver));
  ann.CloseWindow();
  ben.CloseWindow();
  EXPECT_EQ(ann.WaitForExit(), 0);
  EXPECT_EQ(ben.WaitForExit(), 0);
  EXPECT_TRUE(WaitUntil([&] { return !FindPrograms().contains("local_service"); }))
      << "the service must end with the last client";
  fs::remove_all(buildFolder / "data");  // ends the reminders, too, which otherwise run until the players return
  EXPECT_TRUE(WaitUntil([&] { return FindPrograms().empty(); })) << "no program must be left";
}

}  // namespace
