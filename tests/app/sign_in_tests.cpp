/*
 * Signs players in with VK, Apple, Google or as guests, and checks which account the service
 * returns, which provider gets bound and what survives a logout or restart. A scripted fake phone
 * answers the native calls: a test sets `replies` by native method name before it triggers a
 * sign-in, and some read `eventLog` afterwards. The helpers build on each other: `Provider`
 * searches the bindings of `Auth`, which needs a lobby on the stage, and `Await` runs the client
 * until the resulting task ends.
 */
#include "browser_test.h"
#include "engine/device/store_services.h"
#include "fake_phone.h"
#include "lobby/lobby_screen.h"
#include "net/rest/rest_http_client.h"
#include "runtime/iplayer_storage_service.h"
#include "runtime/isettings_navigator.h"
#include "services/sign_in/auth_provider.h"
#include "services/sign_in/auth_service.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

namespace {

/// Completes the sign-in after a few updates.
struct FakeAppleSignIn : Service, device::AppleSignIn {
  // The Apple test expects 3 even after further frames, so the updates have to stop once the
  // credential has arrived.
  int updateCount = 0;
  CompletionSource<Credential> pendingCredential;

  Task<Credential> LoginWithAppleId() override { return pendingCredential.Wait(); }
  void Update() override {
    // The first two updates leave the task pending, so the caller really has to wait. Comparing
    // with == completes the source just once, even if more updates follow.
    if (++updateCount == 3) {
      pendingCredential.Set({.authorizationCode = "code"});
    }
  }
};

class SignInTest : public BrowserTest {
 protected:
  /// Opens the panel where the player chooses how to sign in.
  void StartSignedOut() {
    // Registered under both types: the client asks for the bridge, and the test gets the same
    // object as a FakePhone to script it.
    Start([](Scope& scope) {
      scope.Singleton<device::FakePhone>().As<device::NativeBridge>();
    }).WaitFor("Player100001");
    phone = &app->GetScope().Get<device::FakePhone>();
    // The first start has already created Player100001 as a guest, so the next new account in
    // these tests is Player100002.
    app->GetScope().Get<IApplicationServices>().Logout();
    driver->Wait(0.1);
    driver->WaitFor("Play as a guest");
  }

  // Looked up again on each call, because a restart or an account switch replaces the lobby and
  // its scope. Don't keep the reference across either.
  AuthService& Auth() { return app->GetStage().Find<LobbyScreen>()->GetScope()->Get<AuthService>(); }

  // Marks bound providers with an exclamation mark and keeps the order of the list. A bound
  // vkid_vk before an unbound vkid_ok gives "vkid_vk! vkid_ok ", including the space at the end.
  std::string DescribeProviders(const std::vector<AuthProvider*>& providers) {
    std::string names;
    for (const AuthProvider* provider : providers) {
      names += provider->Name() + (provider->IsBound() ? "! " : " ");
    }
    return names;
  }

  // Throws for a name that isn't among the bindings, so a misspelled provider fails the test
  // instead of being skipped.
  AuthProvider& Provider(const std::string& name) {
    for (AuthProvider* provider : Auth().GetPlayerBindings()) {
      if (provider->Name() == name) {
        return *provider;
      }
    }
    throw std::runtime_error("unknown provider " + name);
  }

  // The task can only progress while the driver runs the client, so this advances it in steps of
  // 0.02 seconds instead of blocking.
  template <class T>
  Value<T> Await(Task<T> task) {
    while (!task.IsDone()) {
      driver->Wait(0.02);
    }
    return task.Result();
  }

  // Null until a test or StartSignedOut assigns it. It belongs to the scope of the app it was
  // taken from, so tests that start again ask the new scope.
  device::FakePhone* phone = nullptr;
};

TEST_F(SignInTest, SignsInWithVk) {
  StartSignedOut();
  driver->SaveScreenshot("pictures/sign-in.png");
  phone->eventLog.clear();
  // A reply pairs the name of the callback with its argument.
  phone->replies["authorize"] = {"OnFail", "no"};
  driver->Tap(driver->Find("VK"));
  driver->WaitFor("Sign-in wasn't completed");
  driver->SaveScreenshot("pictures/sign-in-failed.png");
  phone->replies["authorize"] = {"OnSuccess", "token of vk"};
  driver->Tap(driver->Find("VK"));
  driver->WaitFor("Player100002");
  const std::string call = "orvanta.vkidplugin.VKIDManager().authorize(Vk)\n";
  // The failed and the successful attempt must each cause exactly one native call; the log was
  // cleared before the first tap.
  EXPECT_EQ(phone->eventLog, call + call);
  EXPECT_EQ(DescribeProviders(Auth().GetPlayerBindings()), "vkid_vk! vkid_ok telegram_oauth ");
  EXPECT_FALSE(Auth().CheckIsGuest());
}

TEST_F(SignInTest, AnAccountIsBoundOnceAndFoundAgain) {
  StartSignedOut();
  phone->replies["authorize"] = {"OnSuccess", "token"};
  driver->Tap(driver->Find("Play as a guest"));
  // The guest gets the earlier account back after logging out, not a new Player100002.
  driver->WaitFor("Player100001");
  EXPECT_TRUE(Auth().CheckIsGuest());
  EXPECT_TRUE(Await(Provider("vkid_ok").TryBind()).Success);
  Await(Auth().UpdatePlayerBindings());
  EXPECT_EQ(DescribeProviders(Auth().GetPlayerBindings()), "vkid_vk vkid_ok! telegram_oauth ");
  phone->replies.erase("authorize");

  app->GetScope().Get<IApplicationServices>().Logout();
  driver->Wait(0.1);
  driver->WaitFor("Play as a guest");
  phone->replies["authorize"] = {"OnSuccess", "another token"};
  driver->Tap(driver->Find("VK"));
  driver->WaitFor("Player100002");
  // This token has belonged to Player100001 since the binding above, so Player100002 can't bind it
  // and may only switch to the other account.
  phone->replies["authorize"] = {"OnSuccess", "token"};
  Await(Provider("vkid_ok").TryBind());
  driver->Wait(1);
  EXPECT_FALSE(driver->IsVisible("Switch")) << "the player has left the settings";
  app->GetStage().Find<LobbyScreen>()->GetScope()->Get<ISettingsNavigator>().OpenSettings(SettingsPage::Account);
  isBrowserOpen = true;  // for the captcha
  // The captcha round comes first because cancelling it leaves Player100002 signed in, so the same
  // conflict can occur again. The second round completes the switch.
  for (bool isCaptchaNeeded : {true, false}) {
    ConfigureService(std::string(R"({"isCaptchaNeeded":)") + (isCaptchaNeeded ? "true}" : "false}"));
    OperationResult result = Await(Provider("vkid_ok").TryBind());
    EXPECT_FALSE(result.Success);
    // An empty key sets this conflict apart from failures that carry one, such as
    // get_auth_provider_token_failed.
    EXPECT_EQ(result.Key, "");
    driver->WaitFor("Switch");
    driver->Tap(driver->Find("Switch"));
    if (isCaptchaNeeded) {
      driver->WaitFor("Are you human?");
      app->OnKey(device::Key::Back, false, false);
      // The old dialog has to be gone before the next round, or its "Switch" would be found
      // instead of the new one.
      EXPECT_TRUE(driver->WaitUntil([this] { return !driver->IsVisible("Switch"); }));
    }
  }
  driver->WaitFor("Player100001");
}

TEST_F(SignInTest, ANewPlayerInheritsNothingFromThePreviousOne) {
  maxLogLevel = LogLevel::Exception;
  auto start = [this]() -> UiDriver& {
    return Start([](Scope& scope) { scope.Singleton<device::FakePhone>().As<device::NativeBridge>(); });
  };
  ConfigureService(R"({"tokenLifetime":30})");  // so that it is refreshed at the next start
  start().WaitFor("Player100001");
  // Differs from the default of 70, so a value left over from this player would be noticed.
  app->GetScope().Get<IPlayerStorageService>().Set(&data::PlayerSave::SoundVolume, 5);
  // Gives the client time to save the 5 before saving is blocked.
  driver->Wait(0.1);
  // Creates a folder under the name save.json.new, so the old save can't be replaced and keeps its
  // 5.
  WriteFile(folder / "client/quarn/data/save.json.new/in the way", "");  // prevents saving, like a full disk
  ConfigureService(R"({"tokenLifetime":900,"faults":[{"path":"/api/v1/auth/refresh","status":401}]})");
  start().WaitFor("VK");
  app->GetScope().Get<device::FakePhone>().replies["authorize"] = {"OnSuccess", "token"};
  driver->Tap(driver->Find("VK"));
  driver->WaitFor("Player100002");
  // Checks the stored value and the one in use separately, since the sound service could still
  // hold the old volume.
  EXPECT_EQ(app->GetScope().Get<IPlayerStorageService>().PlayerSave().SoundVolume, 70);
  EXPECT_EQ(app->GetScope().Get<SoundsAndVibrations>().Volume(), 70);
}

TEST_F(SignInTest, LogsOutOfAnAccountDeletedElsewhere) {
  Start().WaitFor("Player100001");
  std::string token = app->GetScope().Get<IPlayerStorageService>().Token();
  // Sent directly with the player's token, so that the client has to learn of the deletion from
  // the service, as if another device had asked for it.
  RestResponse response = Await(app->GetScope().Get<RestHttpClient>().Send(
      {.url = server->Url("/api/v1/auth/deleteAccount"), .method = "POST", .authorization = "Bearer " + token}));
  EXPECT_TRUE(response.result.Success());
  driver->WaitFor("Play as a guest");
}

/// Without the bindings, the client does not know whether the player is a guest.
TEST_F(SignInTest, ABoundPlayerIsNeverCalledAGuest) {
  Start([](Scope& scope) { scope.Singleton<device::FakePhone>().As<device::NativeBridge>(); }).WaitFor("Player100001");
  app->GetScope().Get<device::FakePhone>().replies["authorize"] = {"OnSuccess", "token"};
  driver->WaitFor("Sign in");
  EXPECT_TRUE(Await(Provider("vkid_vk").TryBind()).Success);
  ConfigureService(R"({"faults":[{"path":"/api/v1/auth/bindings","status":500}]})");
  Start([](Scope& scope) { scope.Singleton<device::FakePhone>().As<device::NativeBridge>(); });
  driver->WaitFor("The server isn't responding");
  driver->WaitFor("Player100001");
  driver->Wait(4);  // until the toast has closed
  // Covers 60 × 0.25 = 15 seconds, in which the bindings may be requested again but the message
  // must not return.
  for (int i = 0; i < 60; ++i) {
    PointerInput::SimulateClick(app->GetStage().Root());  // the player stays active
    driver->Wait(0.25);
    ASSERT_FALSE(driver->IsVisible("The server isn't responding")) << "the player has already seen this message";
  }
  EXPECT_FALSE(driver->IsVisible("Sign in"));
  // Unknown bindings count neither as bound nor as a guest: IsBound is false, yet "Sign in" stays
  // hidden.
  EXPECT_FALSE(Auth().IsBound());
  app->GetStage().Find<LobbyScreen>()->GetScope()->Get<ISettingsNavigator>().OpenSettings(SettingsPage::Account);
  driver->Wait(0.5);
  driver->SaveScreenshot("pictures/settings-account-unknown.png");
  EXPECT_FALSE(driver->IsVisible("Connect VK"));
  ConfigureService(R"({"faults":[]})");
  // Nothing is tapped here, so the client has to load the bindings again by itself and update the
  // open page.
  EXPECT_TRUE(driver->WaitUntil([this] { return Auth().IsBound(); }));
  EXPECT_TRUE(driver->IsVisible("VK is connected"));
}

TEST_F(SignInTest, SignsInWithAppleAndGoogle) {
  Start([](Scope& scope) {
    scope.Singleton<device::FakePhone>().As<device::NativeBridge>();
    scope.Singleton<FakeAppleSignIn>().As<device::AppleSignIn>();
  });
  phone = &app->GetScope().Get<device::FakePhone>();
  phone->googleServicesStatus = 0;
  phone->replies["authAndGetToken"] = {"OnAuthCodeSuccess", "code"};
  driver->WaitFor("Player100001");
  EXPECT_EQ(DescribeProviders(Auth().GetAvailableAuthProviders()),
            "vkid_vk vkid_ok apple_oauth google_play telegram_oauth ");
  // The name is empty because the fake credential contains only a code.
  EXPECT_EQ(Await(Provider("apple_oauth").TryGetToken()).Item, R"({"Code":"code","Name":""})");
  driver->Wait(0.1);
  EXPECT_EQ(app->GetScope().Get<FakeAppleSignIn>().updateCount, 3);
  phone->eventLog.clear();
  EXPECT_EQ(Await(Provider("google_play").TryGetToken()).Item, "code");
  EXPECT_EQ(phone->eventLog, "orvanta.gpg.GpgController(activity).authAndGetToken()\n");
  phone->replies["authAndGetToken"] = {"OnAuthCodeError", "no"};
  // The caller gets a general key, not the text "no" from the phone.
  EXPECT_EQ(Await(Provider("google_play").TryGetToken()).Key, "get_auth_provider_token_failed");
}

}  // namespace

}  // namespace client
