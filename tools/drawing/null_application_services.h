#pragma once

#include "runtime/iapplication_services.h"

namespace client {

/// Ignores all calls that reset or quit the application, for programs that only draw views.
struct NullApplicationServices : IApplicationServices {
  void Reset() override {}
  void Logout() override {}
  void SwitchAccount(const std::string&, const std::string&) override {}
  void ShowBanScreen(const data::PlayerBanResponse&) override {}
  void HandleForbidResponse(const data::PlayerForbidResponse&) override {}
  void AddQuitListener(Object&, std::function<Task<>()>) override {}
  void Quit() override {}
};

}  // namespace client
