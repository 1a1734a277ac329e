#include "app_test.h"
#include "engine/device/store_services.h"
#include "lobby/lobby_screen.h"
#include "net/rest/rest_http_client.h"
#include "phone.h"
#include "runtime/iplayer_storage_service.h"
#include "runtime/isettings_door.h"
#include "services/sign_in/auth_provider.h"
#include "services/sign_in/auth_service.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

namespace {

/// Answers when it has been updated a few times.
struct AppleId : Service, device::AppleSignIn {
  int updates = 0;
  CompletionSource<Credential> answer;

  Task<Credential> LoginWithAppleId() override { return answer.Wait(); }
  void Update() override {
    if (++updates == 3) {
      answer.Set({.authorizationCode = "code"});
    }
  }
};

class SignInTest : public AppTest {
 protected:
  /// Comes to the panel on which the player chooses how to sign in.
  void StartSignedOut() {
    Start([](Scope& scope) { scope.Singleton<device::Phone>().As<device::NativeObjects>(); }).WaitFor("Player100001");
    phone = &app->GetScope().Get<device::Phone>();
    app->GetScope().Get<IApplicationServices>().Logout();
    visitor->Wait(0.1);
    visitor->WaitFor("Play as a guest");
  }

  AuthService& Auth() { return app->GetStage().Find<LobbyScreen>()->Home()->Get<AuthService>(); }

  std::string Names(const std::vector<AuthProvider*>& providers) {
    std::string names;
    for (const AuthProvider* provider : providers) {
      names += provider->Name() + (provider->IsBound() ? "! " : " ");
    }
    return names;
  }

  AuthProvider& Provider(const std::string& name) {
    for (AuthProvider* provider : Auth().GetPlayerBindings()) {
      if (provider->Name() == name) {
        return *provider;
      }
    }
    throw std::runtime_error("there is no " + name);
  }

  template <class T>
  Value<T> Await(Task<T> task) {
    while (!task.IsDone()) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      visitor->Wait(0.02);
    }
    return task.Result();
  }

  device::Phone* phone = nullptr;
};

TEST_F(SignInTest, VkKnowsThePlayer) {
  StartSignedOut();
  visitor->SavePicture("pictures/sign-in.png");
  phone->story.clear();
  phone->replies["authorize"] = {"OnFail", "no"};
  visitor->Tap(visitor->Find("VK"));
  visitor->WaitFor("You are not signed in");
  visitor->SavePicture("pictures/sign-in-failed.png");
  phone->replies["authorize"] = {"OnSuccess", "token of vk"};
  visitor->Tap(visitor->Find("VK"));
  visitor->WaitFor("Player100002");
  const std::string call = "orvanta.vkidplugin.VKIDManager().authorize(Vk)\n";
  EXPECT_EQ(phone->story, call + call);
  EXPECT_EQ(Names(Auth().GetPlayerBindings()), "vkid_vk! vkid_ok telegram_oauth ");
  EXPECT_FALSE(Auth().CheckIsGuest());
}

TEST_F(SignInTest, AnAccountIsBoundOnceAndFoundAgain) {
  StartSignedOut();
  phone->replies["authorize"] = {"OnSuccess", "token"};
  visitor->Tap(visitor->Find("Play as a guest"));
  visitor->WaitFor("Player100001");
  EXPECT_TRUE(Auth().CheckIsGuest());
  EXPECT_TRUE(Await(Provider("vkid_ok").TryBind()).Success);
  Await(Auth().UpdatePlayerBindings());
  EXPECT_EQ(Names(Auth().GetPlayerBindings()), "vkid_vk vkid_ok! telegram_oauth ");
  phone->replies.erase("authorize");

  app->GetScope().Get<IApplicationServices>().Logout();
  visitor->Wait(0.1);
  visitor->WaitFor("Play as a guest");
  phone->replies["authorize"] = {"OnSuccess", "another token"};
  visitor->Tap(visitor->Find("VK"));
  visitor->WaitFor("Player100002");
  phone->replies["authorize"] = {"OnSuccess", "token"};
  clock.reset();  // as a web page takes its own time
  for (bool isCaptchaNeeded : {true, false}) {
    Change(std::string(R"({"isCaptchaNeeded":)") + (isCaptchaNeeded ? "true}" : "false}"));
    OperationResult result = Await(Provider("vkid_ok").TryBind());
    EXPECT_FALSE(result.Success);
    EXPECT_EQ(result.Key, "");
    visitor->WaitFor("Switch");
    visitor->Tap(visitor->Find("Switch"));
    if (isCaptchaNeeded) {
      visitor->WaitFor("Are you human?");
      app->OnKey(device::Key::Back, false, false);
      EXPECT_TRUE(visitor->WaitUntil([this] { return !visitor->Sees("Switch"); }));
    }
  }
  visitor->WaitFor("Player100001");
}

TEST_F(SignInTest, WhoSignsInAfterARefusalGetsNothingOfThePlayerBefore) {
  auto start = [this]() -> Visitor& {
    return Start([](Scope& scope) { scope.Singleton<device::Phone>().As<device::NativeObjects>(); });
  };
  Change(R"({"tokenLifetime":30})");  // so that it is renewed at the next start
  start().WaitFor("Player100001");
  app->GetScope().Get<IPlayerStorageService>().Set(&data::PlayerSave::SoundVolume, 5);
  visitor->Wait(0.1);
  WriteFile(folder / "client/quarn/data/save.json.new/in the way", "");  // so what was kept stays, as on a full disk
  Change(R"({"tokenLifetime":900,"faults":[{"path":"/api/v1/auth/refresh","status":401}]})");
  start().WaitFor("VK");
  app->GetScope().Get<device::Phone>().replies["authorize"] = {"OnSuccess", "token"};
  visitor->Tap(visitor->Find("VK"));
  visitor->WaitFor("Player100002");
  EXPECT_EQ(app->GetScope().Get<IPlayerStorageService>().Saved().SoundVolume, 70);
  EXPECT_EQ(app->GetScope().Get<SoundsAndVibrations>().Volume(), 70);
}

TEST_F(SignInTest, AnAccountThatIsDeletedElsewhereIsLeft) {
  Start().WaitFor("Player100001");
  std::string token = app->GetScope().Get<IPlayerStorageService>().Token();
  RestAnswer answer = Await(app->GetScope().Get<RestHttpClient>().Send(
      {.url = server->Url("/api/v1/auth/deleteAccount"), .method = "POST", .authorization = "Bearer " + token}));
  EXPECT_TRUE(answer.result.Success());
  visitor->WaitFor("Play as a guest");
}

/// Nobody knows whether this is a guest, so nobody says so.
TEST_F(SignInTest, ABoundPlayerIsNeverCalledAGuest) {
  Start([](Scope& scope) { scope.Singleton<device::Phone>().As<device::NativeObjects>(); }).WaitFor("Player100001");
  app->GetScope().Get<device::Phone>().replies["authorize"] = {"OnSuccess", "token"};
  visitor->WaitFor("Sign in");
  EXPECT_TRUE(Await(Provider("vkid_vk").TryBind()).Success);
  Change(R"({"faults":[{"path":"/api/v1/auth/bindings","status":500}]})");
  Start([](Scope& scope) { scope.Singleton<device::Phone>().As<device::NativeObjects>(); });
  visitor->WaitFor("The service does not answer");
  visitor->WaitFor("Player100001");
  visitor->Wait(4);  // until the toast has gone
  for (int i = 0; i < 60; ++i) {
    Pointers::Click(app->GetStage().Root());  // also while he plays
    visitor->Wait(0.25);
    ASSERT_FALSE(visitor->Sees("The service does not answer")) << "as he knows";
  }
  EXPECT_FALSE(visitor->Sees("Sign in"));
  EXPECT_FALSE(Auth().IsBound());
  app->GetStage().Find<LobbyScreen>()->Home()->Get<ISettingsDoor>().OpenSettings(SettingsPage::Account);
  visitor->Wait(0.5);
  visitor->SavePicture("pictures/settings-account-unknown.png");
  EXPECT_FALSE(visitor->Sees("Connect VK"));
  Change(R"({"faults":[]})");
  EXPECT_TRUE(visitor->WaitUntil([this] { return Auth().IsBound(); }));
  EXPECT_TRUE(visitor->Sees("VK is connected"));
}

TEST_F(SignInTest, AppleAndGoogleProveWhoThePlayerIs) {
  Start([](Scope& scope) {
    scope.Singleton<device::Phone>().As<device::NativeObjects>();
    scope.Singleton<AppleId>().As<device::AppleSignIn>();
  });
  phone = &app->GetScope().Get<device::Phone>();
  phone->googleServices = 0;
  phone->replies["authAndGetToken"] = {"OnAuthCodeSuccess", "code"};
  visitor->WaitFor("Player100001");
  EXPECT_EQ(Names(Auth().GetAvailableAuthProviders()), "vkid_vk vkid_ok apple_oauth google_play telegram_oauth ");
  EXPECT_EQ(Await(Provider("apple_oauth").TryGetToken()).Item, R"({"Code":"code","Name":""})");
  visitor->Wait(0.1);
  EXPECT_EQ(app->GetScope().Get<AppleId>().updates, 3);
  phone->story.clear();
  EXPECT_EQ(Await(Provider("google_play").TryGetToken()).Item, "code");
  EXPECT_EQ(phone->story, "orvanta.gpg.GpgController(activity).authAndGetToken()\n");
  phone->replies["authAndGetToken"] = {"OnAuthCodeError", "no"};
  EXPECT_EQ(Await(Provider("google_play").TryGetToken()).Key, "get_auth_provider_token_failed");
}

}  // namespace

}  // namespace client
