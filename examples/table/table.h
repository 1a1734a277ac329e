#pragma once

#include "engine/ui/ui.h"

/// The tables on top of the engine, whose words they use without their namespaces.
namespace table {

using namespace core;
using namespace ui;

inline const Rotation FaceDown = Rotation::Around({0, 1, 0}, 180);

/// On the stage.
inline Point MiddleOf(const Node& node) { return node.ToStage()(node.Area().Centre()); }

}  // namespace table
