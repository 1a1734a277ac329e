#pragma once

namespace core {}
namespace scene {}
namespace ui {}

/// The game on top of the engine, whose words it uses without their namespaces.
namespace client {

using namespace core;
using namespace scene;
using namespace ui;

}  // namespace client
