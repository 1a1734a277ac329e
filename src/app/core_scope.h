#pragma once

#include "application_services.h"
#include "engine/device/folders.h"
#include "engine/device/screen.h"

namespace client {

class AppRuntimeConfig;

/// Registers what is known of the device, and outlives a reset.
void RegisterDevice(Scope& scope, const device::Folders& folders);

/// Registers what lasts from a start to the next reset. In the scope around it are the device, AppRuntimeConfig,
/// ComponentLifecycleService and CrashReports.
void RegisterCore(Scope& scope, const AppRuntimeConfig& config, const device::Folders& folders,
                  const device::Screen& screen, ApplicationServices::Requests requests, double callTimeout = 6);

/// Lets the player in: loads the saves and begins the road to the lobby.
void RunApplication(Scope& scope);

}  // namespace client
