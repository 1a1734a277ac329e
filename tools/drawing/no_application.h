#pragma once

#include "runtime/iapplication_services.h"

namespace client {

/// Stands in for the application where views are only drawn, so that nothing begins anew or ends.
struct NoApplication : IApplicationServices {
  void Reset() override {}
  void Logout() override {}
  void SwitchAccount(const std::string&, const std::string&) override {}
  void ShowBanScreen(const data::PlayerBanResponse&) override {}
  void HandleForbidResponse(const data::PlayerForbidResponse&) override {}
  void AddQuitListener(Object&, std::function<Task<>()>) override {}
  void Quit() override {}
};

}  // namespace client
