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
#include "widgets/fair_row.h"
#include "widgets/floating_hint.h"
#include "widgets/flying_coins.h"
#include "widgets/lottie_player_quarn.h"
#include "widgets/numeric_text_animation.h"
#include "widgets/quarn_mobile_input.h"
#include "widgets/remote_picture.h"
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
  fonts.Add({{folder + "manrope/Manrope-SemiBold.ttf", 600},
             {folder + "manrope/Manrope-Bold.ttf", 700},
             {folder + "manrope/Manrope-ExtraBold.ttf", 800}});
  fonts.Add({{folder + "noto/NotoSansSymbols2-Regular.ttf", 600}});
  fonts.Add({{folder + "noto/NotoSansMath-Regular.ttf", 600}});  // names are written in its letters, as 𝓐
  for (const char* script : {"", "Arabic", "Hebrew", "Georgian", "Armenian"}) {  // in which players may write
    fonts.Add({{folder + "noto/NotoSans" + script + "-Regular.ttf", 400},
               {folder + "noto/NotoSans" + script + "-Bold.ttf", 700}});
  }
  fonts.Add({{folder + "noto/NotoColorEmoji.ttf", 400}});
}

/// What is broken shows as a loud spot.
Sprite LoadPicture(const std::filesystem::path& path) {
  if (Sprite picture = draw::Picture::Open(path)) {
    return picture;
  }
  LogError("{0} is no picture", path.string());
  return std::make_shared<draw::Picture>(1, 1, std::vector<std::uint8_t>{255, 0, 200, 255});
}

/// Lets templates and texts show the pictures of a folder by their names. Some texts, also of the servers, number them.
/// Each is read when it is first asked for, as most players never see half of them.
void AddPictures(draw::Fonts& fonts, const std::filesystem::path& folder) {
  std::map<std::string, Sprite, std::less<>> pictures;
  for (const auto& file : std::filesystem::directory_iterator(folder)) {
    pictures[file.path().stem()] = nullptr;
  }
  fonts.FindPicture = [folder, pictures = std::move(pictures)](std::string_view name) mutable -> Sprite {
    static constexpr std::pair<std::string_view, std::string_view> Numbers[] = {
        {"4", "resource_chips"},   {"7", "time_timer"},       {"9", "resource_mark"}, {"10", "resource_rating"},
        {"16", "resource_points"}, {"17", "resource_points"}, {"18", "cards"}};
    auto number = std::ranges::find(Numbers, name, &std::pair<std::string_view, std::string_view>::first);
    auto found = pictures.find(number == std::end(Numbers) ? name : number->second);
    if (found == pictures.end()) {
      return nullptr;
    }
    if (!found->second) {
      found->second = LoadPicture(folder / (found->first + ".png"));
    }
    return found->second;
  };
}

}  // namespace

void RegisterUiCore(Scope& scope, std::vector<std::filesystem::path> templates, const std::filesystem::path& pictures) {
  InstallUi(scope, std::move(templates));
  AddFonts(scope.Get<draw::Fonts>());
  scope.Get<draw::Fonts>().ReplaceEmoji(pictures.parent_path() / "emoji");
  AddPictures(scope.Get<draw::Fonts>(), pictures);
  scope.Singleton<ScreensController>();
  scope.Singleton<PopupsQueue>();
  scope.Singleton<FlyingCoins>();
  scope.Scoped<UIController>().As<IUIController>();

  scope.Get<Templates>()
      .Add<AspectRatioPositioner, BankCurrencyParticles, ClickDetector, ClickSound, CountdownTimer, CrossFadeSwitcher,
           CurrencyContainer, CurrencyParticlesTargetManager, DialogFrame, FairRow, FakeShadow, FloatingHint,
           LocalizedText, LocalizedTextGroup, LottiePlayerQuarn, NumericTextAnimation, PlayerChipsWidget,
           PlayerTicketsWidget, QuarnMobileInput, RemotePicture, SafeArea, SimpleCurrencyTarget, States,
           SwitchContainerLocalization, TabsController, TextContainerWithCopy, TimeoutActivator, ToggleGroup,
           ToggleSwitcher, UIExperiment, WidgetTimer>();
  RegisterViews<ColoredButton, DropdownPicker, DropdownPickerEntry, ActionResultPopup, AnotherClientConnectedPopup,
                ConfigurableDialog, ConnectionLostPopup, PopupShield, WaitingScreen>(scope);
  RegisterView<ResourceRewardComponent>(scope, "Reward");
}

}  // namespace client
