#pragma once

#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "engine/scene/stage.h"

namespace client {

/// Prints all labels that are hard to read, because the contrast between text and background is too low: less than 3
/// for large text, or less than 4.5 otherwise, as in the accessibility guidelines for the web. Returns true if there
/// are none.
bool ReportLowContrastTexts(scene::Stage& stage, draw::Renderer& renderer, const device::Screen& screen, float scale);

}  // namespace client
