#pragma once

#include "application_services.h"
#include "engine/device/folders.h"
#include "engine/device/screen.h"

namespace client {

class AppRuntimeConfig;

/// Registers the services of the device, which survive a reset.
void RegisterDevice(Scope& scope, const device::Folders& folders);

/// Registers the services that live until the next reset. The parent scope must contain the device services,
/// AppRuntimeConfig, ComponentLifecycleService and CrashReports.
void RegisterCore(Scope& scope, const AppRuntimeConfig& config, const device::Folders& folders,
                  const device::Screen& screen, ApplicationServices::Callbacks callbacks);

/// Shows the preloader and starts the gameplay scope.
void RunApplication(Scope& scope);

}  // namespace client
