// Draws views as pictures, without a service. Samples define their content.
//
//   draw [language=ru] [size=1536x2048] [state=NAME] [flags="NAME NAME=2"] [time=0.8] [to=FOLDER] WORD...
//
// Draws each template and sample whose name contains one of the words. Prints all errors, and all text that is
// hard to read. If it has printed any, the exit code is 1.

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
#include "engine/device/native_bridge.h"
#include "engine/device/protected_store.h"
#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "engine/scene/stage.h"
#include "engine/ui/list.h"
#include "game/cards/card_faces_loader.h"
#include "game/cards/mesh_card_drawer.h"
#include "game/cards/quarn_presets_service.h"
#include "game/cards/release_card_preview.h"
#include "null_application_services.h"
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

struct NullPictureLoader : ICollectionsLoader, IAvatarsLoader {
  template <class T>
  static Task<CacheEntryHandle<T>> ReturnNull() {
    co_return nullptr;
  }
  Task<CacheEntryHandle<draw::Picture>> LoadCollectionImage(std::string, CancellationToken) override {
    return ReturnNull<draw::Picture>();
  }
  Task<CacheEntryHandle<std::string>> LoadCollectionAnimationData(std::string, CancellationToken) override {
    return ReturnNull<std::string>();
  }
  Task<CacheEntryHandle<draw::Picture>> GetAvatar(std::string, AvatarSize, CancellationToken) override {
    return ReturnNull<draw::Picture>();
  }
  Task<CacheEntryHandle<draw::Picture>> GetAvatar(std::string, CancellationToken) override {
    return ReturnNull<draw::Picture>();
  }
};

/// Keeps the scene from reporting the attributes of this element as unknown.
void MarkAsRead(const Element& element) {
  for (const auto& attribute : element.attributes) {
    attribute.isRead = true;
  }
}

/// Replaces all classes that depend on the services of their feature. Samples define its content.
class PlaceholderComponent : public Component {
 public:
  PlaceholderComponent() {
    MarkAsRead(*BuildContext::Current().component.element);
    BuildContext::Current().component.element->ForEachChild("Tab", MarkAsRead);
  }
};

/// Replaces the class in social/. Samples add rows to it, as to any list.
class PlayersListAdapter : public List {};

/// Replaces UIExperiment, and shows its default variant.
class DefaultVariant : public Component {
 public:
  DefaultVariant() { BuildContext::Current().component.element->ForEachChild("Variant", MarkAsRead); }

  void OnCreate() override { MakeNode(*GetScope(), *_path, GetNode()); }

 private:
  Setting<std::string> _path{"default"};
};

/// Elements that are not components, but settings of their parent component.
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

/// Returns a name without folders and underscores, in lower case, for comparisons.
std::string NormalizeName(const std::string& name) {
  std::string normalized = Replace(name.substr(name.rfind('/') + 1), "_", [](const auto&) { return ""; });
  std::transform(normalized.begin(), normalized.end(), normalized.begin(),
                 [](unsigned char letter) { return std::tolower(letter); });
  return normalized;
}

/// Replaces each numbered placeholder with the value of that number, and each unnumbered one with the next value.
/// Each value in `values` follows a |.
std::string FillPlaceholders(const std::string& text, const std::string& values) {
  std::vector<std::string> valueList;
  constexpr char Separator = '|';
  std::istringstream stream(values);
  stream.ignore(1, Separator);  // the first value follows one, too
  for (std::string value; std::getline(stream, value, Separator);) {
    valueList.push_back(value);
  }
  std::size_t nextIndex = 0;
  std::string filled = Replace(text, "\\{([a-z0-9_]*)\\}", [&](const std::smatch& placeholder) {
    std::string name = placeholder.str(1);
    bool isNumbered = std::isdigit(name[0]);
    std::size_t index = isNumbered ? std::stoul(name) : nextIndex;
    if (!isNumbered) {
      ++nextIndex;
    }
    return index < valueList.size() ? valueList[index] : "";
  });
  return Replace(filled, "[<\"]", [](const std::smatch& match) { return match.str() == "<" ? "&lt;" : "&quot;"; });
}

/// Replaces the placeholders in a sample: {ui.table.round|3} with the text for that key and the value 3, and
/// {resource_chips} with that picture. Placeholders can be nested.
std::string ExpandPlaceholders(const std::string& sample, const LocalizationService& texts) {
  std::string filled = Replace(sample, "\\{([a-z][a-z_.-]*)((\\|[^|{}]*)*)\\}", [&texts](const std::smatch& match) {
    const std::string* text = texts.Find(match.str(1));
    return text ? FillPlaceholders(*text, match.str(2)) : "&lt;sprite=" + match.str(1) + "&gt;";
  });
  return filled == sample ? filled : ExpandPlaceholders(filled, texts);
}

/// Copies of all templates, in which PlaceholderComponent replaces the classes that are not available here.
class TemplateCopies {
 public:
  explicit TemplateCopies(fs::path folder) : _folder(std::move(folder)) { fs::create_directories(_folder); }

  /// Adds the templates in a folder, after changing their text with `fill`. They replace earlier ones with the same
  /// name.
  void Add(const fs::path& folder, const std::function<std::string(const std::string&)>& fill = {}) {
    for (const auto& file : fs::recursive_directory_iterator(fs::canonical(folder))) {
      if (file.path().extension() == ".xml") {
        std::string name = NormalizeName(file.path().stem());
        std::string text = *ReadFile(file.path());
        _texts[name] = fill ? fill(text) : text;
        _names[name] = file.path().stem();
      }
    }
  }

  /// Writes all copies to the folder, and returns their names.
  std::vector<std::string> Write(const Templates& templates) const {
    std::vector<std::string> names;
    for (const auto& [key, name] : _names) {
      auto replaceClass = [&templates](const std::smatch& tag) {
        return "<" + tag.str(1) + FindReplacement(tag.str(2), templates);
      };
      std::ofstream(_folder / (name + ".xml")) << Replace(_texts.at(key), "<(/?)([A-Z][A-Za-z0-9_]*)", replaceClass);
      names.push_back(name);
    }
    return names;
  }

 private:
  static std::string FindReplacement(const std::string& className, const Templates& templates) {
    if (className == "UIExperiment") {
      return "DefaultVariant";
    }
    bool isAvailable = templates.FindClass(className) || Settings.contains(className);
    return isAvailable ? className : "PlaceholderComponent";
  }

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
      std::size_t separator = argument.find('=');
      if (separator == std::string::npos) {
        words.push_back(argument);
      } else if (auto value = values.find(argument.substr(0, separator)); value != values.end()) {
        value->second = argument.substr(separator + 1);
      } else {
        LogError("Unknown option {0}", argument);
      }
    }
  }

  const std::string& operator[](const char* name) { return values[name]; }

  bool IsSelected(const std::string& page) const {
    return std::ranges::any_of(words, [&page](const auto& word) { return page.find(word) != std::string::npos; });
  }
};

/// Creates a page, lets it run for the time in the options, and calls `save`.
void Draw(Scope& scope, const std::string& name, Options& options, const std::function<void()>& save) {
  Node& page = MakeNode(scope, name, scope.Get<Stage>().Root());
  Sample::ShowAll(page);
  if (!options["state"].empty()) {
    Sample::SetState(page, options["state"]);
  }
  Sample::SetFlags(page, options["flags"]);
  constexpr double FrameSeconds = 1 / 60.0;
  Loop& loop = Loop::Current();
  for (double seconds = std::stod(options["time"]); seconds > 0; seconds -= FrameSeconds) {
    loop.Step(FrameSeconds);
  }
  save();
  scope.Get<Stage>().Root().DestroyChildren();  // not page.Destroy(), because the page may have destroyed itself
  loop.Step(FrameSeconds);
}

}  // namespace

int main(int count, char** arguments) {
  std::setvbuf(stdout, nullptr, _IOLBF, BUFSIZ);
  unsetenv("DBUS_SESSION_BUS_ADDRESS");
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  std::atomic<bool> hasSucceeded = true;
  LogListener log{[&hasSucceeded](LogLevel level, std::string_view line) {
    if (level >= LogLevel::Warning) {
      std::printf("%.*s\n", int(line.size()), line.data());
      hasSucceeded = false;
    }
  }};
  Options options(arguments + 1, arguments + count);

  Loop loop;
  fs::path tempFolder = fs::temp_directory_path() / ("drawing-" + std::to_string(getpid()));
  TemplateCopies copies(tempFolder / "templates");
  AppRuntimeConfig config{"assets/profiles", "LocalBuildProfile", Game::Quarn};
  ComponentLifecycleService lifecycle;
  NullApplicationServices application;
  NullPictureLoader pictureLoader;
  auto scope = Scope::Create("look", [&](Scope& drawing) {
    drawing.Existing(config);
    drawing.Existing(lifecycle);
    drawing.Existing(application).As<IApplicationServices>();
    drawing.Existing(pictureLoader).As<ICollectionsLoader>().As<IAvatarsLoader>();
    drawing.Singleton<TimeService>();
    RegisterUiCore(drawing, {tempFolder / "templates"}, "made/pictures");
    drawing.Singleton<device::ProtectedStore>(tempFolder);
    RegisterCoreServices(drawing, device::Folders::CreateIn(tempFolder), "assets", "made/sounds");
    RegisterBadgeViews(drawing);
    drawing.Singleton<CardFacesLoader>("assets/cards", "made/cards/faces.png");
    drawing.Singleton<QuarnPresetsService>("assets/cards");
  });
  auto& texts = scope->Get<LocalizationService>();
  texts.SetLanguage(options["language"]);
  if (FindLanguage(options["language"]) != texts.GetCurrentLanguageCode()) {
    LogError("Unknown language {0}", options["language"]);
  }
  scope->Get<PlayerProfileService>().UpdatePlayerProfile(
      [](data::PlayerProfileData& profile) { profile.Wallet = {.Chips = 12450, .Tickets = 35}; });
  scope->Get<Templates>()
      .RegisterComponents<DefaultVariant, MeshCardDrawer, PlayersListAdapter, ReleaseCardPreview, Sample,
                          PlaceholderComponent>();
  copies.Add("assets");
  copies.Add("templates");
  copies.Add("source/tools/drawing/samples",
             [&texts](const auto& sample) { return ExpandPlaceholders(sample, texts); });

  const std::string& sizeOption = options["size"];  // such as 1080x1920
  int screenWidth = std::stoi(sizeOption);
  int height = std::stoi(sizeOption.substr(sizeOption.find('x') + 1));
  Rect viewport = ComputeViewport({static_cast<float>(screenWidth), static_cast<float>(height)});
  int width = static_cast<int>(viewport.width);  // templates don't use the areas beside it
  auto screen = device::Screen::CreateOffscreen(width, height);
  Point stageSize = StageSize({static_cast<float>(width), static_cast<float>(height)});
  float pixelsPerUnit = static_cast<float>(width) / stageSize.x;
  scope->Get<Stage>().Resize(stageSize);
  draw::Renderer renderer(scope->Get<draw::Fonts>());
  fs::create_directories(options["to"]);
  const std::vector<std::string> names = copies.Write(scope->Get<Templates>());
  for (const std::string& word : options.words) {
    if (std::ranges::none_of(names, [&word](const auto& name) { return name.find(word) != std::string::npos; })) {
      LogError("No template or sample has {0} in its name", word);
    }
  }
  for (const std::string& name : names) {
    if (!options.IsSelected(name)) {
      continue;
    }
    std::string picture = fs::absolute(options["to"]) / (name + ".png");
    std::printf("%s\n", picture.c_str());
    Draw(*scope, name, options, [&] {
      renderer.Begin(width, height, pixelsPerUnit, {});
      scope->Get<Stage>().Draw(renderer);
      renderer.End();
      draw::TakeScreenshot(*screen).Save(picture);
      if (!ReportLowContrastTexts(scope->Get<Stage>(), renderer, *screen, pixelsPerUnit)) {
        hasSucceeded = false;
      }
    });
  }
  scope.reset();
  loop.Step();
  fs::remove_all(tempFolder);
  return hasSucceeded ? 0 : 1;
}
