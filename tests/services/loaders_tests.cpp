/*
 * Checks how pictures and translations are downloaded, retried, shared between callers and cached
 * in memory and on disk. The loaders run unchanged on top of a fake HTTP client, which answers
 * with scripted statuses and logs each request, so the log tells a cache hit from a download. Time
 * passes in steps of the loop, and a download therefore advances just while Await, Run or Step
 * turns it. Restarting the client replaces the scope but keeps the temporary folder, which
 * separates the effects of the two caches.
 */
#include <sys/resource.h>

#include <csignal>

#include "engine/core/file.h"
#include "engine/device/preferences.h"
#include "fake_phone.h"
#include "one_thread_test.h"
#include "runtime/app_runtime_config.h"
#include "runtime/fingerprint.h"
#include "runtime/time_service.h"
#include "services/pictures/avatars_loader_with_cache.h"
#include "services/pictures/collections_loader_with_cache.h"
#include "services/texts/localization_service.h"
#include "services/texts/localization_updater.h"
#include "temporary_folder.h"

namespace client {

namespace {

/// Responds after a short delay, as the test has specified.
class FakeHttpClient : public RestHttpClient {
 public:
  std::map<std::string, std::vector<int>> statuses;  // in order; the last one repeats, and 200 is the default
  std::string body;
  std::string eventLog;  // the last path segment of each requested URL

  // The request is logged before the delay and takes its status after it, so a download cancelled
  // in between shows up in the log but uses up no status.
  Task<RestResponse> Send(RestRequest request, CancellationToken token) override {
    eventLog += request.url.substr(request.url.rfind('/') + 1) + ' ';
    co_await Delay(0.1, token);
    std::vector<int>& statusesLeft = statuses[request.url];
    int status = statusesLeft.empty() ? 200 : statusesLeft.front();
    // With {503, 200}, the first request gets 503 and later ones get 200.
    if (statusesLeft.size() > 1) {
      statusesLeft.erase(statusesLeft.begin());
    }
    co_return {.result = {}, .body = body, .status = status};
  }
};

class LoadersTest : public OneThreadTest {
 protected:
  using Handle = CacheEntryHandle<draw::Picture>;

  LoadersTest() {
    draw::Picture(2, 2, std::vector<std::uint8_t>(16, 255)).Save(folder / "picture.png");
    picture = *ReadFile(folder / "picture.png");
    RestartClient();
  }

  // The memory caches, the request log and the scripted statuses start empty, while files on disk
  // stay. The fake client of the old scope is gone, so the pointer to it must be fetched again.
  void RestartClient() {
    scope = Scope::Create("test", [this](Scope& test) {
      test.Existing(config);
      test.Existing(folders);
      test.Singleton<TimeService>();
      network.Register(test);
      test.Singleton<device::FakePhone>().As<device::NativeBridge>();
      test.Singleton<Fingerprint>();
      test.Singleton<FakeHttpClient>().As<RestHttpClient>();
      test.Singleton<RestService>();
      test.Singleton<ApplicationMemoryWatcher>();
      test.Singleton<AvatarsLoaderWithCache>();
      test.Singleton<CollectionsImagesLoader>();
    });
    httpClient = &scope->Get<FakeHttpClient>();
    httpClient->body = picture;
  }

  void Run(double seconds) {
    for (; seconds > 0; seconds -= 0.05) {
      loop.Step(0.05);
    }
  }

  Task<Handle> GetAvatar(const std::string& url, const CancellationToken& token = {}) {
    return scope->Get<AvatarsLoaderWithCache>().GetAvatar(url, token);
  }

  Task<Handle> GetHat(const std::string& url, const CancellationToken& token = {}) {
    return scope->Get<CollectionsImagesLoader>().Load(url, token);
  }

  TemporaryFolder folder;
  device::Folders folders = device::Folders::CreateIn(folder / "files");
  AppRuntimeConfig config{"assets/profiles", "LocalBuildProfile", Game::Quarn};
  std::string picture;
  FakeHttpClient* httpClient = nullptr;
};

TEST_F(LoadersTest, NewTranslationsAreRetriedUntilLoaded) {
  Scope& texts = scope->CreateChild("texts", [this](Scope& test) {
    test.Singleton<device::Preferences>(folders.data);
    test.Singleton<LocalizationService>(std::filesystem::path("assets/terms/terms.csv"));
    test.Singleton<LocalizationUpdater>();
  });
  httpClient->statuses["https://x/terms"] = {503, 200};
  httpClient->body = "key,en\n\nyes,Yes\n";  // contains an empty line by mistake
  Start(texts.Get<LocalizationUpdater>().TryUpdateLocalization({"https://x/terms", "2"}));
  Run(12);
  // The parser rejects a table with an empty line, but the response of 200 ends the retries all
  // the same, so no third request follows.
  EXPECT_EQ(httpClient->eventLog, "terms terms ");
}

TEST_F(LoadersTest, AnAvatarHasThreeSizes) {
  for (auto [url, size, expected] :
       {std::tuple("https://x/0123456789", AvatarSize::Large, "https://x/0123456789/l.jpg"),
        {"https://x/012345678", AvatarSize::Medium, "https://x/012345678/m.webp"},
        {"https://x/01234567890", AvatarSize::Small, "https://x/01234567890/s.webp"}}) {
    EXPECT_EQ(AvatarsLoaderWithCache::GetUrlWithSize(url, size), expected);
  }
  EXPECT_FALSE(Await(scope->Get<AvatarsLoaderWithCache>().GetAvatar("", AvatarSize::Small, {})));
  EXPECT_EQ(httpClient->eventLog, "");
}

TEST_F(LoadersTest, ConcurrentRequestsShareOneDownload) {
  // Cancelling this request must not stop the download that the other two still wait for.
  CancellationSource first;
  Task<Handle> abandoned = GetAvatar("https://x/a", first);
  Task<Handle> one = GetAvatar("https://x/a");
  Task<Handle> other = GetAvatar("https://x/a");
  loop.Step();
  first.Cancel();
  Handle face = Await(one);
  EXPECT_TRUE(face);
  EXPECT_EQ(face, Await(other));
  EXPECT_EQ(face, Await(GetAvatar("https://x/a")));
  std::string log;
  LogListener listener([&](LogLevel, std::string_view line) { log += line; });
  scope->Get<ApplicationMemoryWatcher>().OnLowMemory();
  EXPECT_EQ(log, "Low memory warning received from the system, unload unused assets");
  EXPECT_NE(face, Await(GetAvatar("https://x/a")));
  EXPECT_THROW(Await(abandoned), OperationCancelled);
  EXPECT_EQ(httpClient->eventLog, "a a ");  // loaded again after the memory warning

  CancellationSource only;
  Task<Handle> unwanted = GetAvatar("https://x/b", only);
  loop.Step();
  only.Cancel();
  // Long enough for the download to finish had it not been cancelled. The second b in the log then
  // proves that nothing was cached.
  Run(0.5);
  EXPECT_TRUE(Await(GetAvatar("https://x/b")));
  EXPECT_EQ(httpClient->eventLog, "a a b b ");
}

TEST_F(LoadersTest, APictureLoadsAfterReconnecting) {
  httpClient->statuses["https://x/a"] = {0, 503, 200};
  EXPECT_TRUE(Await(GetAvatar("https://x/a")));
  httpClient->statuses["https://x/b"] = {503};
  EXPECT_FALSE(Await(GetAvatar("https://x/b"))) << "the loader must give up eventually";
}

TEST_F(LoadersTest, InvalidPicturesAreNotCached) {
  // A retry would meet the 200, so the empty result shows that 404 is final.
  httpClient->statuses["https://x/a"] = {404, 200};
  EXPECT_FALSE(Await(GetAvatar("https://x/a")));
  httpClient->body = "<html>";
  EXPECT_FALSE(Await(GetAvatar("https://x/a")));
  httpClient->body = picture;
  EXPECT_TRUE(Await(GetAvatar("https://x/a")));
}

TEST(KeyValueCache, EvictsOnlyUnusedItems) {
  KeyValueCache<int> cache(6);
  auto add = [&](const std::string& key) {
    auto item = std::make_shared<const int>(0);
    cache.Add(key, item);
    return item;
  };
  auto held = add("x/y/held");
  for (const char* key : {"a", "b", "c"}) {
    add(key);
  }
  EXPECT_TRUE(cache.Find("a"));
  // The held item is the oldest but still in use, and the lookup has just renewed a, so b is the
  // oldest unused one and has to go.
  add("d");  // the limit is four
  EXPECT_FALSE(cache.Find("b"));
  EXPECT_EQ(cache.DumpCacheKeys(), "Cache size: 4\ny/held: 1\nc: 0\na: 0\nd: 0");
  std::vector<std::shared_ptr<const int>> all;
  // Items in use may exceed the limit. After they are released, the next Add shrinks the cache to
  // four again.
  for (int i = 0; i < 10; ++i) {
    all.push_back(add(std::to_string(i)));
  }
  EXPECT_TRUE(cache.Find("x/y/held"));
  EXPECT_TRUE(cache.Find("0"));
  all.clear();
  add("last");
  EXPECT_EQ(cache.DumpCacheKeys().substr(0, 13), "Cache size: 4");
}

TEST_F(LoadersTest, TheDiskCacheKeepsFilesForAWeek) {
  namespace fs = std::filesystem;
  const std::string url = "https://x/hats/h?v=1";
  const fs::path cache = folders.cache / "CollectionsImages";
  const fs::path file = cache / "xhatshv1.cache";
  httpClient->statuses[url] = {500, 0, 200};
  EXPECT_TRUE(Await(GetHat(url)));
  EXPECT_EQ(httpClient->eventLog, "h?v=1 h?v=1 h?v=1 ");
  for (int i = 0; i < 1000 && !fs::exists(file); ++i) {
    Run(0.05);
  }
  EXPECT_TRUE(fs::exists(file));

  struct Case {
    std::chrono::hours age;
    bool isBroken;
    bool isLoaded;
  };
  constexpr std::chrono::hours Week{7 * 24};
  constexpr std::chrono::hours Hour{1};
  // At 167 hours the file is still used, at 169 it is downloaded again, and a broken picture is
  // replaced even after one hour. Each round restarts the client, as the picture would otherwise
  // come from memory, and sets the ages last, because writing a file renews its time.
  for (auto [age, isBroken, isLoaded] :
       {Case{Week - Hour, false, false}, {Week + Hour, false, true}, {Hour, true, true}}) {
    RestartClient();
    fs::path other = cache / "other.cache";
    WriteFile(other, "");
    if (isBroken) {
      WriteFile(file, "<html>");
    }
    for (const fs::path& path : {file, other}) {
      fs::last_write_time(path, fs::file_time_type::clock::now() - age);
    }
    EXPECT_TRUE(Await(GetHat(url)));
    EXPECT_EQ(httpClient->eventLog, isLoaded ? "h?v=1 " : "");
    for (int i = 0; i < 500 && ReadFile(file) != picture; ++i) {  // the file is written in the background
      Run(0.02);
    }
    EXPECT_EQ(ReadFile(file), picture);
    EXPECT_EQ(fs::exists(other), age < Week);
  }
  scope->Get<CollectionsImagesLoader>().ClearPersistentCache();
  for (int i = 0; i < 1000 && fs::exists(cache); ++i) {
    Run(0.05);
  }
  EXPECT_FALSE(fs::exists(cache));

  httpClient->statuses["https://x/none"] = {410};
  EXPECT_FALSE(Await(GetHat("https://x/none")));
}

TEST_F(LoadersTest, TheDiskCacheAcceptsLongUrls) {
  // With 524 characters, the URL exceeds the 255 bytes that common file systems allow for a name.
  // The second URL differs just in its length, so names that were merely cut off would mix the two
  // up.
  const std::string url = "https://x/hat?signature=" + std::string(500, 'a');
  DiskCache disk(folders.cache, std::chrono::hours(1));
  disk.Write(url, "hat");
  disk.Write(url + "a", "another");
  EXPECT_EQ(disk.Read(url), "hat");
  // A lifetime of zero makes files expire at once, and the entry for the other URL is gone
  // afterwards as well.
  EXPECT_EQ(DiskCache(folders.cache, {}).Read(url), std::nullopt);
  EXPECT_EQ(disk.Read(url + "a"), std::nullopt);
}

TEST_F(LoadersTest, PicturesLoadWithoutADiskCache) {
  // By default, this signal ends a process that exceeds its file size limit; ignored, it lets the
  // write fail with an error. The limit of 10 bytes imitates a full disk, and just the soft limit
  // is lowered so that it can be raised again.
  std::signal(SIGXFSZ, SIG_IGN);
  rlimit before{};
  getrlimit(RLIMIT_FSIZE, &before);
  rlimit full{.rlim_cur = 10, .rlim_max = before.rlim_max};
  setrlimit(RLIMIT_FSIZE, &full);
  EXPECT_TRUE(Await(GetHat("https://x/a")));
  Run(0.5);
  setrlimit(RLIMIT_FSIZE, &before);
  EXPECT_TRUE(std::filesystem::is_empty(folders.cache / "CollectionsImages"));

  std::filesystem::remove_all(folders.cache);
  // With a plain file in place of the folder, the cache cannot even create its directory.
  WriteFile(folders.cache, "no folder");
  EXPECT_TRUE(Await(GetHat("https://x/b")));
  Run(0.5);
}

}  // namespace

}  // namespace client
