#pragma once

#include <filesystem>

#include "identity.h"
#include "server.h"

namespace service {

/// The identity in this folder, which is made at the first time: certificate.pem and key.pem.
net::Identity KeepIdentity(const std::filesystem::path& folder);

/// All that the service answers.
net::Routes MakeRoutes();

}  // namespace service
