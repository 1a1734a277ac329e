/*
 * Sets up the UI in a scope. RegisterUiCore installs the UI with the given templates, fills the
 * fonts service with families, emoji and inline pictures, and then registers the services,
 * components and views. Inline pictures are resolved at lookup time: a number becomes a name, the
 * name selects a file found at startup, and that file is loaded once and kept for later lookups.
 */
#include "register_ui.h"

#include "engine/ui/ui.h"
#include "framework/action_result_popup.h"
#include "framework/another_client_connected_popup.h"
#include "framework/configurable_dialog.h"
#include "framework/connection_lost_popup.h"
#include "framework/popup_shield.h"
#include "framework/popups_queue.h"
#include "framework/screens_controller.h"
#include "framework/ui_controller.h"
#include "framework/waiting_screen.h"
#include "widgets/click_detector.h"
#include "widgets/click_sound.h"
#include "widgets/cross_fade_switcher.h"
#include "widgets/currency_particles.h"
#include "widgets/dropdown_picker.h"
#include "widgets/floating_hint.h"
#include "widgets/flying_coins.h"
#include "widgets/lottie_player_quarn.h"
#include "widgets/numeric_text_animation.h"
#include "widgets/quarn_mobile_input.h"
#include "widgets/remote_picture.h"
#include "widgets/shrink_to_fit_row.h"
#include "widgets/space_helpers.h"
#include "widgets/switch_container_localization.h"
#include "widgets/tabs_controller.h"
#include "widgets/timeout_activator.h"
#include "widgets/toggle_groups.h"
#include "widgets/ui_experiment.h"
#include "widgets/widget_timer.h"

namespace client {

namespace {

void AddFonts(draw::Fonts& fonts) {
  const std::string folder = "/usr/share/fonts/truetype/";
  fonts.AddFamily({{folder + "manrope/Manrope-SemiBold.ttf", 600},
                   {folder + "manrope/Manrope-Bold.ttf", 700},
                   {folder + "manrope/Manrope-ExtraBold.ttf", 800}});
  fonts.AddFamily({{folder + "noto/NotoSansSymbols2-Regular.ttf"}});
  // These fonts are for player names and chat messages, which may contain characters such as 𝓐.
  fonts.AddFamily({{folder + "noto/NotoSansMath-Regular.ttf"}});
  for (const char* script : {"", "Arabic", "Hebrew", "Georgian", "Armenian"}) {
    // For "Arabic" this adds NotoSansArabic-Regular.ttf as weight 400 and NotoSansArabic-Bold.ttf
    // as weight 700, both in one family.
    fonts.AddFamily({{folder + "noto/NotoSans" + script + "-Regular.ttf", 400},
                     {folder + "noto/NotoSans" + script + "-Bold.ttf", 700}});
  }
  fonts.AddFamily({{folder + "noto/NotoColorEmoji.ttf"}});
}

/// Loads a picture. If the file is broken, returns a bright pink pixel, so that the error is easy to see.
Sprite LoadPicture(const std::filesystem::path& path) {
  if (Sprite picture = draw::Picture::LoadLazily(path)) {
    return picture;
  }
  LogError("Can't load the picture {0}", path.string());
  // Not null, so AddInlinePictures keeps it like a real picture: a broken file is logged once and
  // not tried again.
  return std::make_shared<draw::Picture>(1, 1, std::vector<std::uint8_t>{255, 0, 200, 255});
}

/// Returns the name of a picture. Some messages, including those from the server, refer to pictures by number.
std::string_view ResolvePictureNumber(std::string_view nameOrNumber) {
  static constexpr std::pair<std::string_view, std::string_view> NumberedPictures[] = {
      {"4", "resource_chips"},   {"7", "time_timer"},       {"9", "resource_mark"}, {"10", "resource_rating"},
      {"16", "resource_points"}, {"17", "resource_points"}, {"18", "cards"}};
  for (const auto& [number, name] : NumberedPictures) {
    if (number == nameOrNumber) {
      return name;
    }
  }
  // Text that is not in the table passes through unchanged, so "cards" stays "cards", just as "18"
  // becomes "cards". The result then still points into the caller's text and must not outlive it.
  return nameOrNumber;
}

/// Lets templates and rich text refer to the pictures in `folder` by name. Each picture is loaded on first use, because
/// most players never see half of them.
void AddInlinePictures(draw::Fonts& fonts, const std::filesystem::path& folder) {
  // std::less<> lets find take a string_view without first building a std::string.
  std::map<std::string, Sprite, std::less<>> pictures;
  for (const auto& file : std::filesystem::directory_iterator(folder)) {
    // The key is the file name without its extension, so cards.png is found as "cards". Null marks
    // a picture that is not loaded yet. The folder is read only here, so files added later are not
    // found.
    pictures[file.path().stem()] = nullptr;
  }
  // The lambda outlives this function, so it owns copies of the folder and the map. It is mutable
  // because it stores loaded pictures in that map.
  fonts.FindPicture = [folder, pictures = std::move(pictures)](std::string_view name) mutable -> Sprite {
    auto found = pictures.find(ResolvePictureNumber(name));
    if (found == pictures.end()) {
      // An unknown name gives null without a log entry, unlike a listed file that fails to load,
      // which gives the pink pixel.
      return nullptr;
    }
    auto& [fileName, picture] = *found;
    if (!picture) {
      picture = LoadPicture(folder / (fileName + ".png"));
    }
    return picture;
  };
}

}  // namespace

void RegisterUiCore(Scope& scope, std::vector<std::filesystem::path> templates,
                    const std::filesystem::path& picturesFolder) {
  InstallUi(scope, std::move(templates));
  AddFonts(scope.Get<draw::Fonts>());
  // The emoji folder is a sibling of the pictures: assets/pictures leads to assets/emoji. The path
  // must not end in a slash, because parent_path would then only strip the slash.
  scope.Get<draw::Fonts>().ReplaceEmoji(picturesFolder.parent_path() / "emoji");
  AddInlinePictures(scope.Get<draw::Fonts>(), picturesFolder);
  scope.Singleton<ScreensController>();
  scope.Singleton<PopupsQueue>();
  scope.Singleton<FlyingCoins>();
  // Scoped, unlike the services above, because each controller passes its own scope on to the
  // views it opens, while all controllers share one stack of screens and one set of popup queues.
  scope.Scoped<UIController>().As<IUIController>();

  scope.Get<Templates>()
      .RegisterComponents<AspectRatioPositioner, BankCurrencyParticles, ClickDetector, ClickSound, CountdownTimer,
                          CrossFadeSwitcher, CurrencyContainer, CurrencyParticlesTargetManager, DialogFrame,
                          ShrinkToFitRow, FakeShadow, FloatingHint, LocalizedText, LocalizedTextGroup,
                          LottiePlayerQuarn, NumericTextAnimation, PlayerChipsWidget, PlayerTicketsWidget,
                          QuarnMobileInput, RemotePicture, SafeArea, SimpleCurrencyTarget, States,
                          SwitchContainerLocalization, TabsController, TextContainerWithCopy, TimeoutActivator,
                          ToggleGroup, ToggleSwitcher, UIExperiment, WidgetTimer>();
  RegisterViews<ColoredButton, DropdownPicker, DropdownPickerEntry, ActionResultPopup, AnotherClientConnectedPopup,
                ConfigurableDialog, ConnectionLostPopup, PopupShield, WaitingScreen>(scope);
  // Registered under an explicit name that differs from the class name, whereas the views above
  // are registered without one.
  RegisterView<ResourceRewardComponent>(scope, "Reward");
}

}  // namespace client
