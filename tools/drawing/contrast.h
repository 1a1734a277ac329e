#pragma once

#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "engine/scene/stage.h"

namespace client {

/// Tells on the standard output which texts of the frame that was drawn last are hard to read, as they are hardly
/// brighter or darker than what is behind them: large ones below 3, others below 4.5, as the rules for the web count.
/// Gives whether there is none.
bool TellFaintTexts(scene::Stage& stage, draw::Renderer& renderer, const device::Screen& screen, float scale);

}  // namespace client
