/*
 * Starts the Google Play Games sign-in on a tap, and shows the button and caption only if a
 * sign-in was required when the component was enabled.
 */
#include "shop_error_component.h"

#include "services/sign_in/google_play_games.h"
#include "shop_catalogue.h"

namespace client {

ShopErrorComponent::ShopErrorComponent() {
  _button->Clicked.Add(this, [this] { _googlePlayGames->TryAuthorizeInGooglePlayGames(); });
}

void ShopErrorComponent::OnEnable() {
  _button->SetActive(_shop->IsSignInRequired());
  _caption->SetActive(_shop->IsSignInRequired());
}

}  // namespace client
