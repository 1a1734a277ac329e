/*
 * Drives the loading bar and the sign-in buttons of the startup screen. Clicks are only passed on
 * as events, and the code that signs the player in reports back through the progress state and the
 * state of the buttons. Progress and authorization are set independently of each other. Providers
 * must be set before authorization opens, because new buttons start disabled.
 */
#include "preloader_screen.h"

#include "preloader_screen_auth_button.h"
#include "runtime/app_runtime_config.h"
#include "services/configs/legal_pages.h"
#include "services/sign_in/auth_provider.h"

namespace client {

PreloaderScreen::PreloaderScreen() {
  _gamePicture->ApplyItems(_config->Environment().Game);  // shows either the cards or the tiles
  _guestButton->Clicked.Add(this, [this] { GuestClicked.Raise(); });
  Child<Button>("terms")->Clicked.Add(this, [this] {
    OpenLegalPage(*_uiController, *_configsKeeper, &data::LegalDocumentsConfig::MainPageTermsOfUseLink);
  });
  Child<Button>("privacy")->Clicked.Add(this, [this] {
    OpenLegalPage(*_uiController, *_configsKeeper, &data::LegalDocumentsConfig::MainPagePrivacyPolicyLink);
  });
  SetProgressState(ProgressState::None);
}

void PreloaderScreen::SetProgressState(ProgressState state) {
  struct Step {
    float percent;
    float seconds;
    Ease ease;
    const char* caption;
  };
  constexpr Step Steps[] = {
      {0, 0, Ease::Linear, "ui.login_page.caption.loading_state_none"},
      {10, 1.5f, Ease::Linear, "ui.login_page.caption.loading_state_auth"},
      {33, 1.5f, Ease::Linear, "ui.login_page.caption.loading_state_fetch_user"},
      {85, 6, Ease::OutQuad, "ui.login_page.caption.loading_state_platform_init"},
      {96, 1.5f, Ease::Linear, "ui.login_page.caption.loading_state_fetch_server_data"},
      {100, 0, Ease::Linear, "ui.login_page.caption.loading_state_done"},
  };
  // The numeric value of the state is the row index, so the rows must stay in the order of the
  // enum.
  const Step& step = Steps[static_cast<int>(state)];
  _caption->SetText(step.caption);
  // A motion that is still running would keep overwriting the progress set below.
  _progressMotion.Kill();
  if (step.seconds == 0) {
    SetProgress(step.percent);
  } else {
    auto set = [this](float percent) { SetProgress(percent); };
    // Starts from the current percentage rather than the previous step's target. If a step is
    // interrupted at 6 percent, the bar moves on from 6 without a jump.
    _progressMotion = Play(AnimateValue(_percent, step.percent, step.seconds, set, step.ease));
  }
}

void PreloaderScreen::SetProgress(float percent) {
  // Remembered at each step of the motion, as the starting point for the next one. The bar takes a
  // fraction, so 33 percent becomes 0.33.
  _percent = percent;
  _bar->SetFillAmount(percent / 100);
}

void PreloaderScreen::SetProviders(const std::vector<AuthProvider*>& providers) {
  _providers->DestroyChildren();
  // These pointers refer to the children just destroyed, so they must go before anything searches
  // or loops over them.
  _authButtons.clear();
  for (AuthProvider* provider : providers) {
    auto& button = Make<PreloaderScreenAuthButton>(*_providers);
    button.Initialize(*provider);
    button.SetInteractable(false);  // until SetAuthorizationState shows it
    button.Clicked.Add(this, [this](AuthProvider* clicked) { ProviderClicked.Raise(clicked); });
    _authButtons.push_back(&button);
  }
}

// Returns null if no button has this provider name. PlayerSignIn relies on that to recognize
// sign-ins without a button, such as a guest's, and hides the buttons for them.
PreloaderScreenAuthButton* PreloaderScreen::FindButton(std::string_view provider) const {
  auto isMatch = [&](const PreloaderScreenAuthButton* button) { return button->Provider().Name() == provider; };
  auto found = std::ranges::find_if(_authButtons, isMatch);
  return found == _authButtons.end() ? nullptr : *found;
}

void PreloaderScreen::SetAuthorizationState(bool isOpen) {
  _animator->Set("Authorization", isOpen);
  SetAuthButtonsActive(isOpen);
  // Clears what an earlier attempt left on the buttons, both when the panel opens and when it
  // closes.
  std::ranges::for_each(_authButtons, &PreloaderScreenAuthButton::ResetStates);
}

// Leaves the panel's visibility alone, so PlayerSignIn can block further clicks during a
// provider's sign-in and allow them again if it fails.
void PreloaderScreen::SetAuthButtonsActive(bool isActive) {
  _guestButton->SetInteractable(isActive);
  for (PreloaderScreenAuthButton* button : _authButtons) {
    button->SetInteractable(isActive);
  }
}

}  // namespace client
