// Draws views as pictures, without a service: samples say what is in them.
//
//   draw [language=ru] [size=1536x2048] [state=NAME] [flags="NAME NAME=2"] [time=0.8] [to=FOLDER] WORD...
//
// Each template and sample whose name has one of the words becomes a picture. Whatever can't be drawn as asked, and
// what is hard to read, is told, and makes it end with 1.

#include <unistd.h>

#include <atomic>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <sstream>

#include "contrast.h"
#include "engine/core/file.h"
#include "engine/device/folders.h"
#include "engine/device/native_objects.h"
#include "engine/device/protected_store.h"
#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "engine/scene/stage.h"
#include "engine/ui/list.h"
#include "game/cards/card_faces_reader.h"
#include "game/cards/mesh_card_drawer.h"
#include "game/cards/quarn_presets_service.h"
#include "game/cards/release_card_preview.h"
#include "no_application.h"
#include "players/badge/register_badge.h"
#include "runtime/app_runtime_config.h"
#include "runtime/component_lifecycle_service.h"
#include "runtime/time_service.h"
#include "sample.h"
#include "services/pictures/iavatars_loader.h"
#include "services/pictures/icollections_loader.h"
#include "services/player/player_profile_service.h"
#include "services/register_services.h"
#include "services/texts/languages.h"
#include "services/texts/localization_service.h"
#include "ui/framework/stage_size.h"
#include "ui/register_ui.h"

using namespace client;
namespace fs = std::filesystem;

namespace {

struct NoPictures : ICollectionsLoader, IAvatarsLoader {
  template <class T>
  static Task<CacheEntryHandle<T>> Nothing() {
    co_return nullptr;
  }
  Task<CacheEntryHandle<draw::Picture>> LoadCollectionImage(std::string, CancellationToken) override {
    return Nothing<draw::Picture>();
  }
  Task<CacheEntryHandle<std::string>> LoadCollectionAnimationData(std::string, CancellationToken) override {
    return Nothing<std::string>();
  }
  Task<CacheEntryHandle<draw::Picture>> GetAvatar(std::string, AvatarSize, CancellationToken) override {
    return Nothing<draw::Picture>();
  }
  Task<CacheEntryHandle<draw::Picture>> GetAvatar(std::string, CancellationToken) override {
    return Nothing<draw::Picture>();
  }
};

/// Lets an element say whatever it likes.
void Take(const Element& element) {
  for (const auto& attribute : element.attributes) {
    attribute.isRead = true;
  }
}

/// Stands for a class that needs the services of its feature. What that would show, samples say.
class StandIn : public Component {
 public:
  StandIn() {
    Take(*Source::Current().part.element);
    Source::Current().part.element->ForEach("Tab", Take);
  }
};

/// Stands for the one of social/: rows come into it as into any list.
class PlayersListAdapter : public List {};

/// Shows the design that a UIExperiment has by default.
class Design : public Component {
 public:
  Design() { Source::Current().part.element->ForEach("Variant", Take); }

  void OnCreate() override { MakeNode(*Home(), *_path, GetNode()); }

 private:
  Setting<std::string> _path{"default"};
};

/// These are no classes, but settings of the component around them.
const std::set<std::string> Settings = {"Content", "Flag", "Loop",  "Node",    "Number", "Option", "State",
                                        "Style",   "Tab",  "Theme", "Trigger", "Use",    "Values", "Variant"};

std::string Replace(const std::string& text, const std::string& pattern,
                    const std::function<std::string(const std::smatch&)>& replacement) {
  std::string result;
  std::regex regex(pattern);
  auto last = text.begin();
  for (std::sregex_iterator match(text.begin(), text.end(), regex), end; match != end; ++match) {
    result.append(last, (*match)[0].first).append(replacement(*match));
    last = (*match)[0].second;
  }
  return result.append(last, text.end());
}

/// A name as it counts: without folders, and the same in all ways of writing.
std::string Plain(const std::string& name) {
  std::string plain = Replace(name.substr(name.rfind('/') + 1), "_", [](const auto&) { return ""; });
  std::transform(plain.begin(), plain.end(), plain.begin(), [](unsigned char letter) { return std::tolower(letter); });
  return plain;
}

/// Numbered gaps take the value of that number, others the next one.
std::string FillGaps(const std::string& text, const std::string& values) {
  std::vector<std::string> split;
  std::istringstream words(values);
  for (std::string word; std::getline(words, word, '|');) {
    split.push_back(word);  // the first is empty
  }
  std::string filled = Replace(text, "\\{([a-z0-9_]*)\\}", [&split, next = 1u](const std::smatch& gap) mutable {
    std::size_t index = std::isdigit(gap.str(1)[0]) ? std::stoul(gap.str(1)) + 1 : next++;
    return index < split.size() ? split[index] : "";
  });
  return Replace(filled, "[<\"]", [](const std::smatch& sign) { return sign.str() == "<" ? "&lt;" : "&quot;"; });
}

/// In a sample {ui.table.round|3} stands for the text of that key, with 3 in its gap, and {resource_chips} for the
/// picture. One may stand in another.
std::string FillIn(const std::string& sample, const LocalizationService& texts) {
  std::string filled = Replace(sample, "\\{([a-z][a-z_.-]*)((\\|[^|{}]*)*)\\}", [&texts](const std::smatch& match) {
    const std::string* text = texts.Find(match.str(1));
    return text ? FillGaps(*text, match.str(2)) : "&lt;sprite=" + match.str(1) + "&gt;";
  });
  return filled == sample ? filled : FillIn(filled, texts);
}

/// Copies of all templates, in which what is no class that can be used here counts as a plain node.
class Copies {
 public:
  explicit Copies(fs::path folder) : _folder(std::move(folder)) { fs::create_directories(_folder); }
  ~Copies() { fs::remove_all(_folder); }

  /// One of a name that is there already is replaced.
  void Add(const fs::path& folder, const std::function<std::string(const std::string&)>& fill = {}) {
    for (const auto& file : fs::recursive_directory_iterator(fs::canonical(folder))) {
      if (file.path().extension() == ".xml") {
        std::string name = Plain(file.path().stem());
        std::string text = *ReadFile(file.path());
        _texts[name] = fill ? fill(text) : text;
        _names[name] = file.path().stem();
      }
    }
  }

  /// Gives the names of all.
  std::vector<std::string> Write(const Templates& templates) const {
    std::vector<std::string> names;
    for (const auto& [plain, name] : _names) {
      std::ofstream(_folder / (name + ".xml"))
          << Replace(_texts.at(plain), "<(/?)([A-Z][A-Za-z0-9_]*)", [&](const std::smatch& tag) {
               std::string type = tag.str(2);
               bool isKnown = templates.FindClass(type) || Settings.contains(type);
               return "<" + tag.str(1) + (type == "UIExperiment" ? "Design" : isKnown ? type : "StandIn");
             });
      names.push_back(name);
    }
    return names;
  }

 private:
  fs::path _folder;
  std::map<std::string, std::string> _texts;
  std::map<std::string, std::string> _names;
};

struct Options {
  std::map<std::string, std::string> values{{"language", "en"}, {"size", "1080x1920"}, {"time", "0.8"},
                                            {"to", "drawn"},    {"state", ""},         {"flags", ""}};
  std::vector<std::string> words;

  Options(char** arguments, char** end) {
    for (std::string argument : std::vector<std::string>(arguments, end)) {
      std::size_t sign = argument.find('=');
      if (sign == std::string::npos) {
        words.push_back(argument);
      } else if (auto value = values.find(argument.substr(0, sign)); value != values.end()) {
        value->second = argument.substr(sign + 1);
      } else {
        LogError("There is no option {0}", argument);
      }
    }
  }

  const std::string& operator[](const char* name) { return values[name]; }

  bool IsWanted(const std::string& page) const {
    return std::ranges::any_of(words, [&page](const auto& word) { return page.find(word) != std::string::npos; });
  }
};

/// A page as it is after a moment.
void Draw(Scope& scope, const std::string& name, Options& options, const std::function<void()>& save) {
  Node& page = MakeNode(scope, name, scope.Get<Stage>().Root());
  Sample::ShowAll(page);
  if (!options["state"].empty()) {
    Sample::SetState(page, options["state"]);
  }
  Sample::SetFlags(page, options["flags"]);
  Loop& loop = Loop::Current();
  for (double seconds = std::stod(options["time"]); seconds > 0; seconds -= 1 / 60.0) {
    loop.Step(1 / 60.0);
  }
  save();
  scope.Get<Stage>().Root().DestroyChildren();  // the page may have ended by itself
  loop.Step(1 / 60.0);
}

}  // namespace

int main(int count, char** arguments) {
  std::setvbuf(stdout, nullptr, _IOLBF, BUFSIZ);
  unsetenv("DBUS_SESSION_BUS_ADDRESS");
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  std::atomic<bool> isAllWell = true;
  LogListener log{[&isAllWell](LogLevel level, std::string_view line) {
    if (level >= LogLevel::Warning) {
      std::printf("%.*s\n", int(line.size()), line.data());
      isAllWell = false;
    }
  }};
  Options options(arguments + 1, arguments + count);

  Loop loop;
  fs::path files = fs::temp_directory_path() / ("drawing-" + std::to_string(getpid()));
  Copies copies(files / "templates");
  AppRuntimeConfig config{"assets/profiles", "LocalBuildProfile", Game::Quarn};
  ComponentLifecycleService lifecycle;
  NoApplication application;
  NoPictures noPictures;
  auto scope = Scope::Create("look", [&](Scope& look) {
    look.Existing(config);
    look.Existing(lifecycle);
    look.Existing(application).As<IApplicationServices>();
    look.Existing(noPictures).As<ICollectionsLoader>().As<IAvatarsLoader>();
    look.Singleton<TimeService>();
    RegisterUiCore(look, {files / "templates"}, "made/pictures");
    look.Singleton<device::ProtectedStore>(files);
    RegisterSharedCore(look, device::Folders::In(files), "assets", "made/sounds");
    RegisterBadgeViews(look);
    look.Singleton<CardFacesReader>("assets/cards", "made/cards/faces.png");
    look.Singleton<QuarnPresetsService>("assets/cards");
  });
  auto& texts = scope->Get<LocalizationService>();
  texts.SetLanguage(options["language"]);
  if (FindLanguage(options["language"]) != texts.GetCurrentLanguageCode()) {
    LogError("There is no language {0}", options["language"]);
  }
  scope->Get<PlayerProfileService>().UpdatePlayerProfile(
      [](data::PlayerProfileData& profile) { profile.Wallet = {.Chips = 12450, .Tickets = 35}; });
  scope->Get<Templates>().Add<Design, MeshCardDrawer, PlayersListAdapter, ReleaseCardPreview, Sample, StandIn>();
  copies.Add("assets");
  copies.Add("templates");
  copies.Add("source/tools/drawing/samples", [&texts](const auto& sample) { return FillIn(sample, texts); });

  int height = std::stoi(options["size"].substr(options["size"].find('x') + 1));
  Rect view = FindView({std::stof(options["size"]), static_cast<float>(height)});
  int width = static_cast<int>(view.width);  // what is beside it is no part of a template
  auto screen = device::Screen::Offscreen(width, height);
  Point size = StageSize({static_cast<float>(width), static_cast<float>(height)});
  scope->Get<Stage>().Resize(size);
  draw::Renderer renderer(scope->Get<draw::Fonts>());
  fs::create_directories(options["to"]);
  const std::vector<std::string> names = copies.Write(scope->Get<Templates>());
  for (const std::string& word : options.words) {
    if (std::ranges::none_of(names, [&word](const auto& name) { return name.find(word) != std::string::npos; })) {
      LogError("Nothing has {0} in its name", word);
    }
  }
  for (const std::string& name : names) {
    if (options.IsWanted(name)) {
      std::string picture = fs::absolute(options["to"]) / (name + ".png");
      std::printf("%s\n", picture.c_str());
      Draw(*scope, name, options, [&] {
        renderer.Begin(width, height, static_cast<float>(width) / size.x, {});
        scope->Get<Stage>().Draw(renderer);
        renderer.End();
        draw::Read(*screen).Save(picture);
        if (!TellFaintTexts(scope->Get<Stage>(), renderer, *screen, static_cast<float>(width) / size.x)) {
          isAllWell = false;
        }
      });
    }
  }
  scope.reset();
  loop.Step();
  return isAllWell ? 0 : 1;
}
