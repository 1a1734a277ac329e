/*
 * Tests settings, secrets, links to web pages, windows and helper processes against the real file
 * system, SDL and child processes. The storage tests write through one client, replace it with a
 * new one on the same folder, and read back what has reached the disk. The window tests push
 * synthetic SDL events and compare what a listener receives from PollInput. Those that need a
 * display are skipped without one.
 */
#include <SDL.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <fstream>
#include <thread>

#include "engine/core/scope.h"
#include "engine/device/helper_process.h"
#include "engine/device/preferences.h"
#include "engine/device/protected_store.h"
#include "engine/device/screen.h"
#include "engine/device/system.h"
#include "temporary_folder.h"

namespace device {

namespace {

class DeviceTest : public testing::Test {
 protected:
  DeviceTest() { unsetenv("DBUS_SESSION_BUS_ADDRESS"); }  // so that there is no keyring

  /// Simulates a restart of the client.
  core::Scope& Start() {
    // Ends the old client first. With the assignment alone, the new client would be created while
    // the old one still exists, and could read files before the old one has saved its changes.
    scope.reset();
    scope = core::Scope::Create("device", [this](core::Scope& device) {
      device.Singleton<Preferences>(std::filesystem::path(folder));
      device.Singleton<ProtectedStore>(std::filesystem::path(folder));
    });
    core::Task<bool> opening = scope->Get<ProtectedStore>().Open();
    // Opening is asynchronous and makes progress in the loop, so secrets can be used only after
    // this.
    while (!opening.IsDone()) {
      loop.Step();
    }
    return *scope;
  }

  TemporaryFolder folder;
  core::Loop loop;
  // Declared last and so destroyed first, while the loop and the folder still exist.
  core::Scope::Holder scope;
};

TEST_F(DeviceTest, PreferencesOutlastARestart) {
  auto& first = Start().Get<Preferences>();
  EXPECT_EQ(first.GetText("language", "en"), "en");
  first.Set("language", "uk");
  first.Set("volume", 70);
  first.Set("gone", 1);
  first.Delete("gone");
  // This ends the client that `first` belongs to, so `first` must not be used from here on.
  auto& second = Start().Get<Preferences>();
  EXPECT_EQ(second.GetText("language"), "uk");
  EXPECT_EQ(second.GetInt("volume"), 70);
  // A value that is no number gives the fallback, as if it were missing.
  EXPECT_EQ(second.GetInt("language", 5), 5);
  EXPECT_FALSE(second.Has("gone"));
  // Replaces the file while the second client still runs. That client has changed nothing, so it
  // must not write its values back when it ends. The next one must start without settings instead
  // of failing.
  std::ofstream(folder / "preferences.json") << "{\"torn";
  EXPECT_FALSE(Start().Get<Preferences>().Has("volume"));
}

TEST_F(DeviceTest, SecretsAreReadableOnlyByTheUser) {
  Start().Get<ProtectedStore>().Set("token", "secret");
  // Ending the client writes the secret, so the file can be examined afterwards.
  scope.reset();
  struct stat file{};
  ASSERT_EQ(stat((folder / "secrets.json").c_str(), &file), 0);
  // The mask leaves the permission bits: 0600 lets the owner read and write, and nobody else do
  // anything.
  EXPECT_EQ(file.st_mode & 0777, 0600u);
  EXPECT_EQ(Start().Get<ProtectedStore>().Get("token"), "secret");
  // Clearing a secret must reach the disk too, or the old token would return after the restart.
  Start().Get<ProtectedStore>().Set("token", "");
  EXPECT_EQ(Start().Get<ProtectedStore>().Get("token"), "");
}

TEST_F(DeviceTest, SecretsAreSavedOnceTheDiskHasSpace) {
  // A folder with this name can't be opened as a file for writing.
  const std::filesystem::path tempPath = folder / "secrets.json.new";
  std::filesystem::create_directory(tempPath);  // makes writing fail
  Start().Get<ProtectedStore>().Set("deviceId", "secret");
  std::filesystem::remove(tempPath);
  loop.Step(2);
  EXPECT_EQ(Start().Get<ProtectedStore>().Get("deviceId"), "secret");
}

TEST(System, OpensOnlyWebPages) {
  core::Loop loop;
  // Besides other schemes and plain paths, this covers a space within the address and a leading
  // hyphen, which a command could take for an option. The loop never steps here, so the refusal
  // must be ready when OpenUrl returns.
  for (const char* url : {"", "file:///etc/passwd", "/bin/sh", "javascript:alert(1)", "https://a b", "-https://a"}) {
    EXPECT_THROW(OpenUrl(url).Result(), std::invalid_argument) << url;
  }
}

/// The browser may stay open for days. If it inherited the lock file, the account would stay locked all that time.
TEST(System, TheBrowserInheritsNoFilesAndOutlivesTheClient) {
  TemporaryFolder folder;
  // Stands in for the browser. It succeeds only if none of its open files is called "lock" and its
  // session id, field 6 of the stat file, equals its process id. As the leader of its own session,
  // it isn't tied to the client's.
  std::ofstream(folder / "xdg-open") << "#!/bin/sh\n"
                                        "! ls -l /proc/$$/fd | grep lock && [ `cut -d' ' -f6 /proc/$$/stat` = $$ ]\n";
  std::filesystem::permissions(folder / "xdg-open", std::filesystem::perms::owner_all);
  // Puts the folder first, so that its xdg-open is found before an installed one: folder / ":"
  // ends in "/:", and the old PATH follows.
  setenv("PATH", ((folder / ":").string() + std::getenv("PATH")).c_str(), 1);
  // Opened without O_CLOEXEC, so a child process would inherit it by default. It must stay open
  // until the task is done, or the test would prove nothing.
  int lock = open((folder / "lock").c_str(), O_CREAT | O_WRONLY, S_IRUSR);
  core::Loop loop;
  core::Task<bool> openTask = OpenUrl("https://localhost/rules");
  for (; !openTask.IsDone(); loop.Step(0.1)) {
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  }
  close(lock);
  EXPECT_TRUE(openTask.Result());
}

TEST(Window, DistinguishesShortcutsFromTextOnAllKeyboards) {
  struct Listener : InputListener {
    void OnKey(Key key, bool, bool) override { pressedKey = key; }
    void OnText(std::string_view letters) override { text += letters; }

    // Stays empty if no key is reported, which differs from any key.
    std::optional<Key> pressedKey;
    std::string text;
  };
  struct Case {
    SDL_Scancode scancode;
    SDL_Keycode keycode;
    int modifiers;
    const char* inputText;  // as X11 reports it
    std::optional<Key> pressedKey;
    const char* text;
  };
  if (!std::getenv("DISPLAY")) {
    GTEST_SKIP() << "no display";
  }
  auto window = Screen::OpenWindow("Test", 200, 100);
  // Shortcuts follow the letter of the layout if it is Latin, so the French key at the position of
  // A counts as Q. On a Cyrillic layout the position decides: Ctrl with м is Paste. Text typed
  // with Ctrl alone is dropped, but Ctrl with the right Alt key writes letters, and text from an
  // input method is kept even while Ctrl is the pressed key.
  for (const Case& each :
       {Case{SDL_SCANCODE_C, SDLK_c, KMOD_LCTRL, "", Key::Copy, ""},
        Case{SDL_SCANCODE_V, U'м', KMOD_LCTRL, "м", Key::Paste, ""},
        Case{SDL_SCANCODE_G, U'п', KMOD_LCTRL, "п", {}, ""}, Case{SDL_SCANCODE_V, U'м', KMOD_NONE, "м", {}, "м"},
        Case{SDL_SCANCODE_A, SDLK_q, KMOD_LCTRL, "", {}, ""},                 // French layout
        Case{SDL_SCANCODE_C, SDLK_c, KMOD_LCTRL | KMOD_RALT, "ć", {}, "ć"},   // Polish layout
        Case{SDL_SCANCODE_LCTRL, SDLK_LCTRL, KMOD_LCTRL, "に", {}, "に"}}) {  // input method
    SDL_Event key{
        .key = {
            .type = SDL_KEYDOWN,
            .keysym = {.scancode = each.scancode, .sym = each.keycode, .mod = static_cast<Uint16>(each.modifiers)}}};
    SDL_Event text{.text = {.type = SDL_TEXTINPUT}};
    SDL_strlcpy(text.text.text, each.inputText, sizeof text.text.text);
    // The key precedes its text, and both are queued before the poll, so that one PollInput call
    // sees them together.
    SDL_PushEvent(&key);
    SDL_PushEvent(&text);
    // A new listener for each case, so that no key or text is left from the previous one.
    Listener listener;
    window->PollInput(listener, 0.1);
    EXPECT_EQ(listener.pressedKey, each.pressedKey) << each.inputText;
    EXPECT_EQ(listener.text, each.text) << each.inputText;
  }
}

TEST(Window, AHeldKeyClicksOnlyOnce) {
  struct Listener : InputListener {
    void OnKey(Key key, bool, bool) override { pressedKeys.push_back(key); }

    std::vector<Key> pressedKeys;
  };
  if (!std::getenv("DISPLAY")) {
    GTEST_SKIP() << "no display";
  }
  auto window = Screen::OpenWindow("Test", 200, 100);
  for (SDL_Keycode key : {SDLK_RETURN, SDLK_ESCAPE, SDLK_LEFT}) {
    // Each key is pressed once and then repeated, which makes six events. Enter and Back ignore
    // the repetition, but Left accepts it, so four remain.
    for (Uint8 repeat : {0, 1}) {
      SDL_Event event{.key = {.type = SDL_KEYDOWN, .repeat = repeat, .keysym = {.sym = key}}};
      SDL_PushEvent(&event);
    }
  }
  Listener listener;
  window->PollInput(listener, 0.1);
  EXPECT_EQ(listener.pressedKeys, (std::vector{Key::Enter, Key::Back, Key::Left, Key::Left}));
}

TEST(Window, FailsToOpenWithoutADisplay) {
  // Neither X11 nor Wayland can be reached with these settings, so opening must throw instead of
  // returning a window.
  setenv("DISPLAY", ":no", 1);
  for (const char* variable : {"WAYLAND_DISPLAY", "XDG_RUNTIME_DIR", "SDL_VIDEODRIVER"}) {
    unsetenv(variable);
  }
  EXPECT_THROW(Screen::OpenWindow("Test", 200, 100), std::runtime_error);
}

TEST(Window, ScalesWithTheDisplayDensity) {
  if (!std::getenv("DISPLAY")) {
    GTEST_SKIP() << "no display";
  }
  setenv("SDL_VIDEO_X11_XRANDR", "0", 1);  // XRandR does not know the size of the test display
  auto window = Screen::OpenWindow("Test", 200, 100);
  // 96 dpi means no scaling. At 144 dpi, the window must be 200 * 144 / 96 = 300 pixels wide. The
  // cast drops fractions.
  EXPECT_EQ(window->Width(), static_cast<int>(200 * window->Dpi() / 96));
}

TEST(Window, DoesNotCoverOtherClients) {
  if (!std::getenv("DISPLAY")) {
    GTEST_SKIP() << "no display";
  }
  TemporaryFolder folder;
  setenv("XDG_RUNTIME_DIR", (folder / "").c_str(), 1);
  // Runs in a child process. _Exit ends it before the window is destroyed, as in a crash, and its
  // place must become free nonetheless.
  EXPECT_EXIT((Screen::OpenWindow("Test", 200, 100), std::_Exit(0)), testing::ExitedWithCode(0), "");
  std::vector<std::unique_ptr<Screen>> windows;
  std::vector<int> leftEdges;
  for (int i = 0; i < 10; ++i) {
    windows.push_back(Screen::OpenWindow("Test", 200, 100));
    // The window opened last has the current GL context, which is how its handle is found.
    // emplace_back adds the element that SDL fills in.
    SDL_GetWindowPosition(SDL_GL_GetCurrentWindow(), &leftEdges.emplace_back(), nullptr);
  }
  SDL_Rect display;
  SDL_GetDisplayUsableBounds(0, &display);
  int width = windows[0]->Width();
  // The first window is centred and the next one starts at its right edge. On a display of 1000
  // pixels, windows of 200 would start at 400 and 600.
  EXPECT_EQ(leftEdges[0], display.x + (display.w - width) / 2) << "the client that was there has ended";
  EXPECT_EQ(leftEdges[1], leftEdges[0] + width);
  EXPECT_EQ(leftEdges[8], leftEdges[9]) << "windows must stop at the edge of the display";
}

TEST(HelperProcessTest, MayFailWithoutAffectingTheClient) {
  SharedMemory memory(100);  // without a document
  HelperProcess broken("lottie_painter", memory);
  HelperProcess missing("no such program", memory);
  // A program that can't be started must be reported at once, without waiting.
  EXPECT_TRUE(missing.HasExited());
  // Gives the helper about 10 s to find no document and exit, but goes on as soon as it has.
  for (int i = 0; i < 10'000 && !broken.HasExited(); ++i) {
    usleep(1000);
  }
  EXPECT_TRUE(broken.HasExited());
}

}  // namespace

}  // namespace device
