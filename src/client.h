#pragma once

namespace core {}
namespace scene {}
namespace ui {}

/// The game. It uses the engine's names without their namespaces.
namespace client {

using namespace core;
using namespace scene;
using namespace ui;

}  // namespace client
